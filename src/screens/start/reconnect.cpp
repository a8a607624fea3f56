// While the game server can't be reached. Once it answers again the hero goes on where he was; who doesn't want
// to wait, or has waited long enough, signs in anew. That of a match may be gone for good: then he goes on at home.
#include "base/effects.h"
#include "base/fighting.h"
#include "base/map.h"
#include "base/roles.h"
#include "base/screen.h"
#include "engine/stage.h"
#include "screens/dungeons.h"
#include "screens/kit/countdown.h"
#include "screens/quests.h"
#include "screens/start.h"
#include "state/per_sign_in.h"
#include "state/team.h"
#include "state/travel.h"

namespace {

constexpr int offersLogin = 20;  // seconds left

// What the line has broken off. A player who lets his hero fight by himself may be far away from his device.
struct Hunt {
  std::int64_t character;
  int mapId, quarry;
};
PerSignIn<std::optional<Hunt>> hunt;  // until he has settled where he was; the line may break again on the way back

void huntOn(const Hunt& before) {
  const HeroRecord& hero = *PlayerPool.getHero();
  const bool isThere = hero.dwOnlyID == before.character && Map_GetNowMapData().MapID == before.mapId &&
                       Map_GetNowMapBlock(hero.logicPos.x, hero.logicPos.y) != safeZone;
  const bool isFree = hero.stepList.empty() && !roadAhead() && (!autoFight->on || !autoFight->quarry);
  if (isThere && isFree) setAutoFight(true, before.quarry);
}

PerSignIn<Timer> settling;
const Listening back = worldEntered.listen([] {
  constexpr double untilAllIsTold = 2;  // his quest, or the player, may send him elsewhere
  if (*hunt) *settling = after(untilAllIsTold, [] { huntOn(*std::exchange(*hunt, std::nullopt)); });
});
void forgetHunt() {
  settling->stop();
  hunt->reset();
}
const Listening decides = autoFightChanged.listen([] {
  if (handled() || !autoFight->on) forgetHunt();  // a panel may let him fight there by itself
});

class CkeckAgain : public Page {
 public:
  explicit CkeckAgain(int seconds) : Page("断线重连") {
    std::optional<Hunt> brokenOff = *hunt;
    if (autoFight->on) brokenOff = Hunt{PlayerPool.getHero()->dwOnlyID, Map_GetNowMapData().MapID, autoFight->quarry};
    forgetHunt();
    setAutoFight(false);
    *hunt = brokenOff;
    CloseUI_MissonCollection();
    CloseUI_CGCamera();
    *TeamInfo = {};
    teamChanged();

    onTap("login", [] { g_LogOutGame(); });
    say("网络已断开");
    const Held<Node> turning = load_Ani2D("Effect_Action/45006", -1);
    turning->name = "eff";
    turning->setPosition(widget("turning")->centre());
    widget("turning")->add(turning);
    ending = countDown(
        seconds,
        [this](int left) {
          write("countdown", markup(22, COLOR_RICH::White, "重新登录(" + std::to_string(left) + ")"));
          showIf(left <= offersLogin, "login");
        },
        stopAwaitingServer);
    lookForServer();
  }

  void connected() {
    if (const NodeRef turning = widget("turning")->childNamed("eff")) turning->remove();
    ending = {};
    say("网络已连接");
    enable({"login"}, false);
    after(1, [] { g_SkipServer(lastGameServer().address, lastGameServer().port); });
  }

 private:
  void say(std::string_view text) { write("status", markup(22, COLOR_RICH::White, text)); }
  void lookForServer() {
    reachGameServer(whileOpen([this] { connected(); }),
                    whileOpen([this] { after(2, [this] { lookForServer(); }); }));
  }

  Timer ending;
};

Slot<CkeckAgain> page{[] { return UI_CkeckAgain(); }};

}  // namespace

NodeRef UI_CkeckAgain(int seconds) { return page.open(seconds); }
