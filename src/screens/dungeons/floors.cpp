// Instances that are climbed floor by floor, the tower and the boss forbidden area: the panel on a floor, and how
// the fight for it has ended, also in the disordered realm.
#include <algorithm>
#include <cmath>

#include "base/fighting.h"
#include "base/function_gate.h"
#include "base/map.h"
#include "base/roles.h"
#include "base/screen.h"
#include "engine/action.h"
#include "screens/bosses.h"
#include "screens/dialogs.h"
#include "screens/dungeons.h"
#include "screens/kit/slots.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/result_panel.h"
#include "screens/start.h"
#include "state/disordered_realm.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/floor_instances.h"

namespace {

FloorProgress& progress(int kind) { return (*FBClassData)[kind]; }

bool mayGoOn(int kind) {
  const Table& floors = kind == IST_SKY ? mydb_zhenyaota_tbl : mydb_bossjindi_tbl;
  const FloorProgress& now = progress(kind);
  const TableRow next = floors[now.nNowFloors + 1];
  return now.nNowFloors < floorsOf(kind) && next && PlayerPool.getHero()->dwLevel >= next["进入等级"];
}

// How long he has there: as long as the floor's instance lasts, unless the server says something else.
double secondsOn(const PresentFloor& floor) {
  if (floor.seconds) return floor.since + floor.seconds - runTime();
  const Cell instance = floor.kind == IST_SKY ? mydb_zhenyaota_tbl[floor.floor]["挂接副本id"]
                                              : mydb_bossjindi_tbl[floor.floor]["挂接副本的id"];
  return mydb_instanceinfo_tbl[instance]["副本时间|TimeLong"] / 1000 - getLastLoadingTime();
}

// Where one goes on from this map; without a gate, where one came in.
MapCell gateCell() {
  const int map = Map_GetNowMapData().MapID;
  if (const std::vector<Gate>& gates = getAllGateByMapid(map); !gates.empty())
    return gates[0].cell();
  const TableRow row = mydb_mapinfo_tbl[map];
  return {row["传送点坐标X|dwTransmitx"], row["传送点坐标Y|dwTransmity"]};
}

class FBClass_Inside : public MapPanel {
 public:
  explicit FBClass_Inside(const PresentFloor& floor)
      : MapPanel({.layout = "镇妖塔4", .leave = Tag("leave"), .question = markup(26, COLOR_RICH::Red, "是否确定离开?"), .fights = true}) {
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

  // The number comes last, and settles.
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
    every(1, [this] { walkToGate(); });
    listen(floorsChanged, [this] { tellOfTheLast(); });  // that he has cleared this one may be told behind its end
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

  // Once each time that he comes there, and behind any question that is open.
  void offerNextFloor() {
    if (g_GetCommonTipsBox_MainNode()) return;
    if (!isAtGate()) offered = false;
    else if (!std::exchange(offered, true)) g_EnterBossForbiddenArea(send_msg_20_31);
  }

  // By himself, once all loot is picked up.
  void walkToGate() const {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (!mayGoOn(IST_BOSSFORBID) || !g_getPlayerFightStatu() || G_PickUpItem() || !hero->isAbleMove() || isAtGate() ||
        hero->state == "run")
      return;
    const MapCell gate = gateCell();
    hero->runByAStar(gate.x, gate.y);
  }

  double endsAt = 0;
  bool offered = false;
};

class FBClass_Success : public ResultPanel {
 public:
  FBClass_Success(int kind, int seconds) : ResultPanel("镇妖塔5") {
    for (const Tag button : {Tag("close"), Tag("leave")}) leadOn(button, send_msg_7_35);
    const auto tell = [=, this] {
      const int cleared = kind == IST_WXMJ ? realm->fbFloor : progress(IST_SKY).nNowFloors;
      if (std::exchange(shown, cleared) != cleared) kind == IST_WXMJ ? tellOfRealm(seconds) : tellOfTower();
    };
    tell();
    // What the victory has changed may be told behind it.
    listen(kind == IST_WXMJ ? realmChanged : floorsChanged, tell);
    if (kind == IST_SKY) listen(heroChanged, [this] { grey("go on", !mayGoOn(IST_SKY)); });
  }

 private:
  void tellOfTower() {
    const FloorProgress& tower = progress(IST_SKY);
    std::vector<Reward> rewards;
    for (const auto& [item, count] : floorRewards(tower.nNowFloors, PlayerPool.getHero()->job))
      rewards.push_back({item, static_cast<double>(count)});
    const auto goOn = orLeave([] { mayGoOn(IST_SKY) ? send_msg_20_31() : send_msg_7_35(); });
    leadUp(std::move(rewards), tower.nNowFloors >= floorsOf(IST_SKY), goOn);
    grey("go on", !mayGoOn(IST_SKY));
  }

  // A floor that he has cleared before gives nothing but a better time.
  void tellOfRealm(int seconds) {
    if (!realm->isrepeat) {
      constexpr const char* columns[] = {"战士奖励", "法师奖励", "道士奖励"};
      const TableRow floor = mydb_wuxumijing_tbl[realm->fbFloor];
      const bool isTop = realm->fbFloor >= static_cast<int>(mydb_wuxumijing_tbl.size());
      return leadUp(readRewards(floor[columns[std::clamp(PlayerPool.getHero()->job, 0, 2)]]), isTop,
                    orLeave([isTop] { isTop ? send_msg_7_35() : send_msg_19_32(false); }));
    }
    leadUp({}, true, send_msg_7_35);
    write("cleared in", markup(26, COLOR_RICH::PaleGold, "本次通关时间：" + clearTime(seconds)));
    hide({"go on"});
  }

  void leadUp(std::vector<Reward> rewards, bool isTop, const std::function<void()>& goOn) {
    rewards.resize(std::min<std::size_t>(rewards.size(), 5));
    showGains({.slots = inRow("slot", 5), .names = inRow("name", 5), .nameSize = 18}, rewards);
    leadOn("go on", goOn);
    grey("go on", isTop);
    leadOnIn("ending", 10, isTop ? "秒后关闭面板" : "秒后进入下一层", goOn);
  }

  int shown = -1;  // the floor that he has cleared
};

Slot<FBClass_Inside> panel{[] { return panel.open(PresentFloor{IST_SKY, 7, 280, runTime()}); }};
Slot<FBClass_Success> success{[] { return success.open(IST_SKY, 0); }};

PanelPlace place{panel, [] { return presentFloor->kind; },
                 [] {
                   PresentFloor here = *presentFloor;
                   if (here.floor == 0) here.floor = progress(here.kind).nNowFloors + 1;
                   return panel.open(here);
                 },
                 presentFloorChanged, [] { *presentFloor = {}; }};
const Listening ended = floorEnds.listen([](int kind, bool won, int seconds) {
  if (!won)
    showDefeat(kind == IST_BOSSFORBID ? 4 : 10);
  else if (kind != IST_BOSSFORBID)  // there the hero goes on through the gate
    PushUI(success.open(kind, seconds));
});

}  // namespace
