// The screen while the game server can't be reached. When it answers again, the hero goes on where he was. The player can sign in
// anew instead, which also happens at the end of the countdown. If it was the server of a match, the hero then returns to his own
// server.
#include "base/effects.h"
#include "base/screen.h"
#include "screens/dungeons.h"
#include "screens/kit/countdown.h"
#include "screens/quests.h"
#include "screens/start.h"
#include "state/session.h"
#include "state/team.h"

namespace {

constexpr int offersLogin = 20;  // seconds before the end; from then on, the player can sign in anew

class CkeckAgain : public Page {
 public:
  explicit CkeckAgain(int seconds) : Page("断线重连") {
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
    reachGameServer(whileOpen([this] { connected(); }), whileOpen([this] { after(2, [this] { lookForServer(); }); }));
  }

  Timer ending;
};

Slot<CkeckAgain> page{[] { return UI_CkeckAgain(); }};

}  // namespace

NodeRef UI_CkeckAgain(int seconds) { return page.open(seconds); }
