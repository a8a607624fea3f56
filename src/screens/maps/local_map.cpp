#include "base/map.h"
#include "base/roles.h"
#include "base/screen.h"
#include "base/world.h"
#include "screens/maps.h"
#include "screens/maps/map_painting.h"
#include "state/daily_times.h"
#include "state/team.h"
#include "state/travel.h"

namespace {

constexpr int window = 25689, goals = 16066, nothing = 2, place = 3, stopButton = 4, worldButton = 5, whereAmI = 26013;
constexpr int randomGate = 65001, palacePassage = 2;
constexpr int hidesTeam = 56;   // a special mark
constexpr int peakMap = 2160;   // its monsters have peak levels, behind their names: "巅峰5"

const Table mydb_dituxianshi_tbl{"dituxianshi"};
const TableIndex dituxianshi_tbl_index{mydb_dituxianshi_tbl, {"地图"}};  // what is written on the maps

struct Tab {
  int button, label;
  const char* name;
};
constexpr Tab tabs[] = {{13193, 1426, "NPC"}, {25519, 38189, "怪物"}, {8715, 57828, "地点"}};
enum Kind { npcs, monsters, gates };

// Something on the map that the hero can go to.
struct Goal {
  Kind kind;
  int id;
  std::string name;
  MapCell cell;
  int level = 0;  // that he should have
  bool ofPeak = false;
  std::string label = {};  // on the map, if it isn't the name
};

std::string shownName(Cell name) { return std::string(Split(name, "_")[0]); }

std::string gateName(const Gate& gate) {
  if (gate.SpeType == palacePassage) return "皇宫密道";
  if (gate.DstMapID == randomGate) return "随机传送门";
  const TableRow map = mydb_mapinfo_tbl[gate.DstMapID];
  const Pieces range = Split(map["地图练级等级区间|LevelRange"], "|");
  std::string name = shownName(map["MapName"]);
  if (range[0]) name += "(" + range[0] + (range.size() > 1 ? "~" + range[1] : "") + "级)";
  return name;
}

std::vector<Goal> goalsOf(Kind kind) {
  const int here = Map_GetNowMapData().MapID;
  std::vector<Goal> found;
  if (kind == gates)
    for (const Gate& gate : getAllGateByMapid(here)) {
      // A wide gate is several cells beside each other.
      const bool same = !found.empty() && found.back().id == gate.DstMapID &&
                        std::abs(found.back().cell.x - gate.SPointX) + std::abs(found.back().cell.y - gate.SPointY) < 4;
      if (same) continue;
      found.push_back({kind, gate.DstMapID, gateName(gate), {gate.SPointX, gate.SPointY},
                       mydb_mapinfo_tbl[gate.DstMapID]["推荐等级|Recommendedgrade"]});
    }
  if (kind == npcs) {
    for (const TableRow row : mydb_npcgen_tbl)
      if (row["MapID"] == here)
        found.push_back({.kind = kind,
                         .id = row.key(),
                         .name = shownName(row["NpcName"]),
                         .cell = {row["PointX"], row["PointY"]},
                         .label = row["小地图显示"]});
    std::stable_sort(found.begin(), found.end(), [](const Goal& a, const Goal& b) {
      return Tools_Return_PINYIN(a.name) < Tools_Return_PINYIN(b.name);
    });
  }
  if (kind == monsters) {
    for (const TableRow row : mydb_monster_tbl)
      if (const Place hunted = placeOfMonster(row.key()); hunted.mapId == here) {
        const std::string_view name = row["MonsterName"], peak = "巅峰";
        const std::size_t mark = here == peakMap ? name.find(peak) : name.npos;
        const bool ofPeak = mark != name.npos;
        const Cell level = ofPeak ? Cell(name.substr(mark + peak.size())) : row["Level"];
        found.push_back({kind, row.key(), shownName(row["MonsterName"]) + (ofPeak ? "(巅峰" : "(") + level + "级)", hunted.cell, level,
                         ofPeak});
      }
    std::stable_sort(found.begin(), found.end(), [](const Goal& a, const Goal& b) { return a.level < b.level; });
  }
  return found;
}

// By the flying shoe while he may use it today; gates he walks to.
void go(const Goal& goal) {
  Road road{.to = {Map_GetNowMapData().MapID, goal.cell}, .npcId = goal.kind == npcs ? goal.id : 0};
  if (goal.kind != gates && !(*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].usedUp()) road.flight = road.to;
  travel(std::move(road));
}

class GoalRow : public Row<Goal> {
 public:
  GoalRow() : Row("地图2.5") {
    onTap(4846, [this] { go(entry()); });
  }
  void draw(const Goal& goal) override { write(15882, plainText(goal.name)); }
};

class WorldMap : public Page {
 public:
  WorldMap() : Page("地图2") {
    const MapData& here = Map_GetNowMapData();
    write(1466, here.MapName);
    painting = &widget(window)->add(make<MapPainting>(widget(window)->size()));
    painting->setPosition(widget(window)->centre());
    painting->setPressZoom(0);
    painting->onTouch([this](Node&, const Touch& touch) {
      if (touch.phase != Phase::ended || length(touch.point - touch.start) > 8) return;
      travel({.to = {Map_GetNowMapData().MapID, painting->TransformCoodToLogic(painting->ownPoint(touch.point))}});
    });
    for (const Kind kind : {gates, monsters, npcs})
      for (const Goal& goal : goalsOf(kind)) mark(goal);
    for (const TableRow& label : dituxianshi_tbl_index.all(here.MapID))
      writeOn(*painting, {label["x"], label["y"]}, markup(20, COLOR_RICH::BGold, label["文字"]));
    steps = &painting->addNew<Node>();
    others = &painting->addNew<Node>();
    Image& arrow = painting->addNew<Image>();
    arrow.wear("arrow.up");
    arrow.setSize({32, 32});
    hero = &arrow;

    onTap(1, Sound::close, [this] { close(); });
    onTap(worldButton, Sound::open, [this] {
      close();
      PushUI(UI_InsideWorldMap());
    });
    onTap(whereAmI, [this] { hero->run(blink(2, 5)); });
    onTap(stopButton, [] { PlayerPool.getHero()->stopRun(); });
    for (int i = 0; i < 3; ++i) onTap(tabs[i].button, [this, i] { choose(static_cast<Kind>(i)); });
    listen(mapEntered, [this] { close(); });  // it is another one now
    choose(npcs);
    follow();
    every(everyFrame, [this] { follow(); });
    showWay();
    every(0.5, [this] { showWay(); });
    listen(teamChanged, [this] { showWay(); });
  }

 private:
  void choose(Kind kind) {
    for (int i = 0; i < 3; ++i) {
      widget<Image>(tabs[i].button)->wear(i == kind ? "tab.on" : "tab.off");
      write(tabs[i].label, markup(22, i == kind ? COLOR_RICH::Yellow : COLOR_RICH::White, tabs[i].name));
    }
    const std::vector<Goal> found = goalsOf(kind);
    showIf(found.empty(), nothing);
    list(goals).show<GoalRow>(found, {.gap = 6});
  }

  // A lamp with its name above it, both for a thumb.
  void mark(const Goal& goal) {
    constexpr Size room{120, 48};
    Node& spot = painting->addNew<Node>();
    spot.setSize(room);
    spot.setAnchor({0.5f, 0.25f});
    spot.setPosition(painting->TransformCood(goal.cell.x, goal.cell.y));
    spot.onTap([goal] { go(goal); });
    Image& lamp = spot.addNew<Image>();
    lamp.wear(goal.kind == npcs ? "mark.amber" : goal.kind == monsters ? "mark.red" : "mark.green");
    lamp.setSize({18, 18});
    lamp.setPosition({room.width / 2, 12});
    Label& name = spot.addNew<Label>();
    const RoleRef<HeroRecord> self = PlayerPool.getHero();
    const bool tooHard = goal.level > (goal.ofPeak ? self->peaklevel : self->dwLevel);
    name.setAlign(Align::centre);
    name.setSize({room.width, 22});
    name.setPosition({0, 42});
    name.write(markup(15, tooHard ? COLOR_RICH::Red : COLOR_RICH::White, plainText(goal.label.empty() ? goal.name : goal.label)));
  }

  void writeOn(Node& layer, MapCell cell, const std::string& text) const {
    constexpr Size room{160, 26};
    Label& label = layer.addNew<Label>();
    label.setAlign(Align::centre);
    label.setSize(room);
    label.setPosition(painting->TransformCood(static_cast<float>(cell.x), static_cast<float>(cell.y)) + Vec2{-room.width / 2, 30});
    label.write(text);
  }
  void dot(MapCell cell, Colour colour, float size) const {
    Fill& dot = others->addNew<Fill>(colour);
    dot.setSize({size, size});
    dot.setPosition(painting->TransformCood(static_cast<float>(cell.x), static_cast<float>(cell.y)));
  }

  // Monsters in view, and where the others of his team are.
  void showOthers() const {
    others->removeChildren();
    for (const RoleRef<Role>& monster : PlayerPool.getAllMonsterInScreen())
      if (monster->szMasterName.empty()) dot(monster->logicPos, COLOR_RGB::Red, 6);
    const MapData& here = Map_GetNowMapData();
    if (here.nSpecialMark == hidesTeam) return;
    for (const TeamMember& member : TeamInfo->data.members) {
      if (member.map != here.MapID || member.name == PlayerPool.getHero()->fullname) continue;
      dot(member.at, COLOR_RGB::Blue, 10);
      writeOn(*others, member.at, markup(16, COLOR_RICH::Blue, plainText(member.name)));
    }
  }

  void follow() {
    const auto self = PlayerPool.getHero();
    const Vec2 cell = TransSencePosToLogicPosVec2_float(self->sencePos);
    hero->setPosition(painting->TransformCood(cell.x, cell.y));
    hero->setRotation(static_cast<float>(self->dir) * 45);
    showIf(!self->stepList.empty(), stopButton);
  }

  void showWay() {
    const auto self = PlayerPool.getHero();
    write(place, markup(20, COLOR_RICH::Green, "X：" + std::to_string(self->logicPos.x) +
                                                   "  Y：" + std::to_string(self->logicPos.y)));
    showOthers();
    steps->removeChildren();
    for (const Step& step : self->stepList) {
      if (step.x < 0) continue;
      Fill& dot = steps->addNew<Fill>(COLOR_RGB::Green);
      dot.setSize({5, 5});
      dot.setPosition(painting->TransformCood(step.x, step.y));
    }
  }

  MapPainting* painting;
  Node *steps, *others, *hero;
};

Slot<WorldMap> page;

}  // namespace

NodeRef UI_WorldMap() { return page.open(); }
