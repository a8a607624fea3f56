// The panel on a floor of the tower and of the boss forbidden area.
#include <cmath>

#include "base/screen.h"
#include "engine/action.h"
#include "screens/bosses.h"
#include "screens/dialogs.h"
#include "screens/kit/map_panel.h"
#include "screens/start.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/floor_instances.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

FloorProgress& progress(int kind) { return (*FBClassData)[kind]; }

// Returns the seconds that are left on a floor. If the server hasn't told them, they follow from the length of the floor's
// instance.
double secondsOn(const PresentFloor& floor) {
  if (floor.seconds) return floor.since + floor.seconds - runTime();
  const Cell instance =
      floor.kind == IST_SKY ? mydb_zhenyaota_tbl[floor.floor]["挂接副本id"] : mydb_bossjindi_tbl[floor.floor]["挂接副本的id"];
  return mydb_instanceinfo_tbl[instance]["副本时间|TimeLong"] / 1000 - getLastLoadingTime();
}

// Returns the cell of the gate on this map. If there is none, it is the cell where heroes arrive.
MapCell gateCell() {
  const int map = Map_GetNowMapData().MapID;
  if (const std::vector<Gate>& gates = getAllGateByMapid(map); !gates.empty()) return gates[0].cell();
  return entranceOf(map);
}

class FBClass_Inside : public MapPanel {
 public:
  explicit FBClass_Inside(const PresentFloor& floor)
      : MapPanel({.layout = "镇妖塔4",
                  .leave = Tag("leave"),
                  .question = markup(26, COLOR_RICH::Red, "是否确定离开?"),
                  .fights = true}) {
    const bool tower = floor.kind == IST_SKY;
    showIf(tower, "tower title");
    showIf(!tower, "area title");
    write("number", std::to_string(floor.floor));
    countDown(secondsOn(floor));
    slideIn();
    listen(floorEnds, [this](int kind, bool won, int) {
      if (kind == IST_BOSSFORBID && won) bossBeaten();
    });
  }

 private:
  void countDown(double seconds) {
    endsAt = runTime() + seconds;
    showTime(Tag("time"), seconds, [](double left) { return "副本倒计时:" + formatTime(left); });
  }

  // Slides in a ribbon, and then drops the floor's number onto it.
  void slideIn() {
    const NodeRef ribbon = widget("banner"), floor = widget("number");
    const float way = ribbon->position().x + ribbon->size().width;
    ribbon->moveBy(-way, 0);
    floor->setAnchorInPlace({0.5f, 0.5f});
    every(everyFrame, [=] {
      if (GetVisibleUI_Loading()) return true;
      ribbon->run(moveBy(0.5f, {way, 0}));
      floor->run(sequence({wait(0.5f), scaleTo(0, 2), scaleTo(0.5f, 1)}));
      return false;
    });
  }

  void bossBeaten() {
    every(0.5, [this] { offerNextFloor(); });
    every(1, [this] {  // the hero walks to the gate automatically once no monster and no loot is left
      if (!wayOut && canGoOn(IST_BOSSFORBID)) stageWay = wayOut = std::make_shared<StageWay>(StageWay{{gateCell()}, true});
    });
    listen(floorsChanged, [this] { tellOfTheLast(); });  // the new number of cleared floors may arrive after the victory
    tellOfTheLast();
  }

  void tellOfTheLast() {
    const FloorProgress& area = progress(IST_BOSSFORBID);
    if (area.nNowFloors < floorsOf(IST_BOSSFORBID)) return;
    constexpr int soon = 120;
    show({"all cleared"});
    if (endsAt - runTime() > soon) countDown(soon);
  }

  bool isAtGate() const {
    const MapCell gate = gateCell(), here = PlayerPool.getHero()->logicPos;
    return std::abs(gate.x - here.x) <= 1 && std::abs(gate.y - here.y) <= 1;
  }

  // Offers the next floor once each time that the hero comes to the gate, but not while another question is open.
  void offerNextFloor() {
    if (g_GetCommonTipsBox_MainNode()) return;
    if (!isAtGate()) offered = false;
    else if (!std::exchange(offered, true)) g_EnterBossForbiddenArea(send_msg_20_31);
  }

  std::shared_ptr<StageWay> wayOut;
  double endsAt = 0;
  bool offered = false;
};

Slot<FBClass_Inside> panel{[] { return panel.open(PresentFloor{IST_SKY, 7, 280, runTime()}); }};

PanelPlace place{panel, [] { return presentFloor->kind; },
                 [] {
                   PresentFloor here = *presentFloor;
                   if (here.floor == 0) here.floor = progress(here.kind).nNowFloors + 1;
                   return panel.open(here);
                 },
                 presentFloorChanged, [] { *presentFloor = {}; }};

}  // namespace
