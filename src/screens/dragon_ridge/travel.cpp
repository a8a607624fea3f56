// The way to the ridge and back, and the check that locks other features there.
#include <cmath>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/dragon_ridge.h"
#include "screens/world.h"
#include "state/dragon_ridge.h"
#include "state/dungeons.h"
#include "state/entrances.h"
#include "state/npcs.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/map.h"

namespace {

using namespace COLOR_RICH;

// Travel has two steps: the hero walks to an NPC, and a loading page turns a wheel for two seconds
// before it sends the request to enter or leave. leaveRidge() starts the walk home, with a wait in
// between if the hero must first get out of the treasure vault. The two checks at the end let
// other features ask whether the hero is on the ridge, and either refuse or offer the way home.
class MoLongLing_Loading : public Page {
 public:
  explicit MoLongLing_Loading(bool entering) : Page("魔龙岭探宝2"), entering(entering) {
    tell(3);
    // The text begins with three dots. As `dots` starts at 2, the first tick writes one, and after
    // that two and one alternate.
    every(0.5, [this] { tell(dots = dots == 1 ? 2 : 1); });
    every(everyFrame, [this](float seconds) { turn(seconds); });
    after(2, [this] {
      if (this->entering) send_msg_2_134(BS_AT_DRAGONRIDGE);
      else send_msg_2_135(BS_AT_DRAGONRIDGE);
      close();
    });
  }

 private:
  void tell(int count) const { write("words", (entering ? "正在前往魔龙岭" : "正在离开魔龙岭") + std::string(count, '.')); }
  void turn(float seconds) {
    constexpr float degreesPerSecond = 180;
    // A frame of a sixtieth of a second turns the wheel by 3 degrees, backwards when leaving. fmod
    // keeps the sign and holds the angle between -360 and 360.
    angle = std::fmod(angle + (entering ? seconds : -seconds) * degreesPerSecond, 360.f);
    widget("wheel")->setRotation(angle);
  }

  const bool entering;
  int dots = 2;
  float angle = 0;
};

// The wait in leaveRidge() goes on after that function has returned, so its timer is held here.
PerLogin<Timer> wayOut;

Slot<MoLongLing_Loading> bar{[] { return bar.open(true); }};

}  // namespace

NodeRef UI_MoLongLing_Loading(bool entering) { return bar.open(entering); }

// In the treasure vault there is no NPC for the way home, so the hero leaves the vault first.
void leaveRidge() {
  const auto isInVault = [] { return Map_GetNowMapData().nSpecialMark == MapMark::treasureVault; };
  if (!isInVault()) return g_FindNPCandOpenPanel(ridgeDriver);
  send_msg_7_35();
  *wayOut = every(0.1, [=, until = runTime() + 5] {
    // The map changes only some time after the request, so this looks ten times a second and gives
    // up after five seconds. The walk starts once the hero is out of the vault, and only if he is
    // still on the ridge, where the driver is.
    if (isInVault()) return runTime() < until;
    if (isOnDragonRidge()) g_FindNPCandOpenPanel(ridgeDriver);
    return false;
  });
}

bool g_ShieldFunc_MoLongLing() {
  if (isOnDragonRidge()) PushMsg("本地图禁止此操作");
  return isOnDragonRidge();
}

bool g_BackNormalCity_ClickMoLongFuncIcon() {
  if (!isOnDragonRidge()) return false;
  const auto say = [](std::string_view colour, std::string_view words) { return markup(20, colour, words); };
  PushUI(UI_CommonTipBox(say(White, "请先返回") + say(Green, "主城") + say(White, "再参与活动"), {.onOk =
                                                                                                      [] {
                                                                                                        showWorld();
                                                                                                        leaveRidge();
                                                                                                      },
                                                                                                  .align = Align::centre,
                                                                                                  .okText = "返回主城"}));
  // True means only that the hero is on the ridge and has been asked, not that he agreed to leave.
  return true;
}
