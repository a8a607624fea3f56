// The panel on a floor of the disordered realm: its waves, and the time and lives that are left. The hero moves and fights
// automatically.
#include "base/screen.h"
#include "screens/kit/big_digits.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/waypoint_fight.h"
#include "state/disordered_realm.h"
#include "state/dungeons.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{22, White}, green{24, Green}, green22{22, Green}, paleGold{24, PaleGold};

class PeakFB_Inside : public MapPanel {
 public:
  PeakFB_Inside()
      : MapPanel({.layout = "副本退出", .leave = "leave", .question = markup(26, Red, "是否确定离开?"), .fights = true}),
        floor(realm->floor()),
        fight({readWaypoints(mydb_instanceinfo_tbl[mydb_wuxumijing_tbl[floor]["挂接副本id"]]["路点"]), true},
              WaypointFight::Arrow::whileRunning) {
    fight.neverRests();
    listen(realmChanged, [this] { update(); });
    announceWaves([this](int seconds) { digits = countBigDigits(root(), seconds); });
    update();
  }

  void update() override {
    if (realm->wave) fight.goTo(realm->wave);
    if (realm->endsAt)
      showTime("time", realm->endsAt - runTime(),
               [](double left) { return markup(22, Red, formatTime(left, "[hh]:[mm]:[ss]")); });
    write("conditions caption", paleGold("无序秘境：") + green(std::to_string(floor)) + paleGold("层"));
    write("first condition",
          white("抵御：第") + green22(std::to_string(realm->wave) + "/" + std::to_string(realm->waves)) + white("波"));
    write("second condition",
          paleGold("剩余生命：") + markup(24, Red, std::to_string(mydb_wuxumijing_tbl[floor]["生命"].integer() - realm->deaths)));
  }

 private:
  const int floor;  // stored, because realm->floor() is the next one as soon as this one is cleared
  WaypointFight fight;
  Timer digits;
};

Slot<PeakFB_Inside> panel;

PanelPlace place{panel, [] { return realm->inside; }, [] { return panel.open(); }, realmChanged, [] { realm->inside = false; }};

}  // namespace
