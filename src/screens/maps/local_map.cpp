// The map that the hero is on. A tap on it sends him there. Lists beside it name the NPCs, monsters and gates to go to.
#include <algorithm>

#include "base/screen.h"
#include "base/settings.h"
#include "engine/files.h"
#include "engine/sight.h"
#include "screens/maps.h"
#include "screens/maps/map_goals.h"
#include "screens/maps/map_names.h"
#include "screens/maps/map_painting.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/team.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr int hidesTeam = 56;  // special mark of the maps that don't show the hero's team
constexpr std::string_view pictures = "res/UIEditor/Ostrel/MAP/";

const Table mydb_dituxianshi_tbl{"dituxianshi"};
const TableIndex dituxianshi_tbl_index{mydb_dituxianshi_tbl, {"地图"}};  // texts on the maps

struct Kind {
  Goal::Kind goals;
  const char *name, *row;      // the name of its tab, and the layout of its rows
  const char *mark, *picture;  // the marks on the map: a piece of the skin, and the operator's picture
};
constexpr Kind kinds[] = {{Goal::npc, "NPC", "地图2.5", "mark.amber", "NPCanniu.png"},
                          {Goal::monster, "怪物", "地图3", "mark.red", "monsteranniu.png"},
                          {Goal::gate, "地点", "地图4", "mark.green", "languang.png"}};

class WorldMap;

class GoalRow : public Row<Goal> {
 public:
  GoalRow(const char* layout, WorldMap* page);
  void draw(const Goal&) override;

 private:
  WorldMap* const page;
};

class WorldMap : public Page {
 public:
  WorldMap() : Page("地图2"), names({}) {
    const MapData& here = Map_GetNowMapData();
    write("title", "当前地图：" + here.MapName);
    painting = make<MapPainting>(widget("map")->size());
    widget("map")->add(painting);
    painting->setPressZoom(0);
    painting->onTouch([this](Node&, const Touch& touch) { drag(touch); });
    letScroll();
    marks = &painting->addNew<Node>();
    drawMarks();
    steps = &painting->addNew<Node>();
    others = &painting->addNew<Node>();
    hero = &addMark(*painting, {}, 32, "arrow.up", "shubiao.png");

    onTap("close", Sound::close, [this] { close(); });
    onTap("world", Sound::open, [this] {
      close();
      PushUI(UI_InsideWorldMap());
    });
    onTap("where am I", [this] {
      hero->stopActions();
      hero->setVisible(true);
      hero->run(blink(2, 5));
    });
    onTap("stop", halt);
    for (int i = 0; i < std::ssize(kinds); ++i)
      onTap(nth("tab", i), [this, i] {
        if (i != tab) showList(i);
      });
    listen(mapEntered, [this] { close(); });  // the page shows the old map
    showList(0);
    follow();
    lookAt(hero->position());
    every(everyFrame, [this] { follow(); });
    showWay();
    every(0.5, [this] { showWay(); });
    listen(teamChanged, [this] { showWay(); });
    listen(functionsChanged, [this] { drawMarks(); });  // the names' colours depend on the hero's level
  }

  bool isChosen(int row) const { return row == chosen; }
  void choose(int row, const Goal& goal) {
    chosen = row;
    list("goals")->refresh(list("goals")->count());
    goTo(goal, whileOpen([this] { close(); }));  // the page would cover the NPC's dialog
  }

 private:
  // Shows a point of the painting in the middle of the window, as far as the painting's edges allow.
  void lookAt(Vec2 point) {
    const Size room = widget("map")->size(), whole = painting->size();
    const auto within = [](float at, float room, float whole) {
      return whole <= room ? whole / 2 : std::clamp(at, room / 2, whole - room / 2);
    };
    seen = {within(point.x, room.width, whole.width), within(point.y, room.height, whole.height)};
    painting->setCorner(room.width / 2 - seen.x, room.height / 2 - seen.y);
  }
  void drag(const Touch& touch) {
    isDragged = touch.phase == Phase::began || touch.phase == Phase::moved;
    if (touch.phase == Phase::moved) lookAt(seen - (touch.point - touch.last));
    if (touch.phase == Phase::ended && length(touch.point - touch.start) <= 8)
      walkTo(cellMeantBy(painting->ownPoint(touch.point)));
  }
  // Offers the buttons that move a painting which is larger than the window.
  void letScroll() {
    constexpr float step = 5;
    const Size room = widget("map")->size(), whole = painting->size();
    show({"up", "down"}, whole.height > room.height);
    show({"left", "right"}, whole.width > room.width);
    const std::pair<Tag, Vec2> ways[] = {{"up", {0, step}}, {"down", {0, -step}}, {"left", {-step, 0}}, {"right", {step, 0}}};
    for (const auto& [button, way] : ways)
      widget(button)->onTouch([this, way](Node&, const Touch& touch) {
        if (touch.phase == Phase::began) scrolling = ::every(everyFrame, [this, way] { lookAt(seen + way); });
        else if (touch.phase != Phase::moved) scrolling = {};
      });
  }

  // Returns the cell to walk to for a tap: a gate if the tap hits its mark or its name.
  MapCell cellMeantBy(Vec2 point) const {
    for (const auto& [room, gate] : gates)
      if (room.contains(point)) return gate;
    return painting->TransformCoodToLogic(point);
  }
  static void walkTo(MapCell cell) {
    if (!getHeroBeControl()) travel({.to = {Map_GetNowMapData().MapID, cell}});
  }

  // The headings stand one below the other, with the list below the chosen one.
  void showList(int chosenTab) {
    tab = chosenTab;
    constexpr float gap = 4;
    float top = widget("lists")->size().height;
    const auto stack = [&](NodeRef part) {
      part->setCorner(0, top - part->size().height);
      top -= part->size().height + gap;
    };
    for (int i = 0; i < std::ssize(kinds); ++i) {
      widget<Image>(nth("tab", i))->wear(i == tab ? "tab.on" : i < tab ? "tab.above" : "tab.off");
      write(nth("tab caption", i), markup(24, i == tab ? COLOR_RICH::Yellow : COLOR_RICH::White, kinds[i].name));
      stack(widget(nth("tab", i)));
      if (i == tab) stack(widget("list"));
    }
    comesIntoSight(*widget("lists"));  // taps are ignored for a moment, since a heading was there before
    chosen = -1;
    std::vector<Goal> goals = goalsOf(kinds[tab].goals);
    showIf(goals.empty(), "nothing");
    list("goals").show<GoalRow>(std::move(goals), {.gap = 6}, kinds[tab].row, this);
  }

  static Image& addMark(Node& layer, Vec2 at, float size, const char* piece, std::string_view picture) {
    Image& mark = layer.addNew<Image>();
    mark.wear(piece);
    mark.show(std::string(pictures) + std::string(picture));
    mark.setSize({size, size});
    mark.setPosition(at);
    return mark;
  }

  // Draws the marks and then the names, so that no name covers a mark.
  void drawMarks() {
    marks->removeChildren();
    struct Named {
      Vec2 at;
      float size;
      std::string name;
      std::optional<MapCell> gate = {};
    };
    std::vector<Named> all;
    const int here = Map_GetNowMapData().MapID;
    for (const TableRow& label : dituxianshi_tbl_index.all(here)) {
      const Vec2 at = painting->TransformCood({label["x"], label["y"]});
      addMark(*marks, at, 10, "mark.grey", "BOSSanniu.png");
      all.push_back({at, 10, markup(18, COLOR_RICH::BGold, label["文字"])});
    }
    if (!showPreparedMarks(here))
      for (const Kind& kind : kinds)
        for (const Goal& goal : goalsOf(kind.goals)) {
          const Vec2 at = painting->TransformCood(goal.cell);
          addMark(*marks, at, 16, kind.mark, kind.picture);
          all.push_back({at, 16, markup(16, goal.tooHard ? COLOR_RICH::Red : COLOR_RICH::White, plainText(goal.shortName)),
                         goal.kind == Goal::gate ? std::optional(goal.cell) : std::nullopt});
        }
    names = MapNames(painting->size());
    gates.clear();
    for (const Named& mark : all) {
      const Rect room{mark.at.x - mark.size / 2, mark.at.y - mark.size / 2, mark.size, mark.size};
      names.keepFree(room);
      if (mark.gate) gates.push_back({room, *mark.gate});
    }
    // Where there isn't room for all names, those of the gates stay.
    std::ranges::stable_partition(all, [](const Named& mark) { return mark.gate.has_value(); });
    for (const Named& mark : all) {
      const Rect room = names.write(*marks, mark.at, mark.size, mark.name);
      if (mark.gate) gates.push_back({room, *mark.gate});
    }
  }

  // Shows the operator's picture with all marks of the map, which only Android uses. Returns whether there is one.
  bool showPreparedMarks(int map) const {
    const Cell name = mydb_mapinfo_tbl[map]["地图怪物显示"];
    const std::string path = std::string(pictures) + name + ".png";
    if (UtiltityTool.targetPlatform != Platform::android || !name || !fileExists(path)) return false;
    Image& prepared = marks->addNew<Image>();
    prepared.show(path);
    prepared.setSize(painting->size());
    prepared.setPosition(painting->centre());
    return true;
  }

  void dot(Node& layer, MapCell cell, Colour colour, float size) const {
    Fill& dot = layer.addNew<Fill>(colour);
    dot.setSize({size, size});
    dot.setPosition(painting->TransformCood(cell));
  }

  // Shows the monsters in view and the other members of the hero's team.
  void showOthers() const {
    others->removeChildren();
    for (const RoleRef<Role>& monster : PlayerPool.getAllMonsterInScreen())
      if (monster->szMasterName.empty()) dot(*others, monster->logicPos, COLOR_RGB::Red, 6);
    const MapData& here = Map_GetNowMapData();
    if (here.nSpecialMark == hidesTeam) return;
    MapNames free = names;
    for (const TeamMember& member : TeamInfo->data.members) {
      if (member.map != here.MapID || member.name == PlayerPool.getHero()->fullname) continue;
      dot(*others, member.at, COLOR_RGB::Blue, 10);
      Image& drawn = others->addNew<Image>();
      drawn.show("res/UIEditor/Ostrel/zudui/duiwuc.png");
      drawn.setSize({20, 20});
      drawn.setPosition(painting->TransformCood(member.at));
      free.write(*others, painting->TransformCood(member.at), 10, markup(16, COLOR_RICH::Blue, plainText(member.name)));
    }
  }

  void follow() {
    const auto self = PlayerPool.getHero();
    const Vec2 cell = TransSencePosToLogicPosVec2_float(self->sencePos);
    hero->setPosition(painting->TransformCood(cell.x, cell.y));
    hero->setRotation(static_cast<float>(self->dir) * 45);
    if (!self->stepList.empty() && !isDragged && !scrolling.running()) lookAt(hero->position());
    showIf(!self->stepList.empty(), "stop");
  }

  void showWay() {
    const auto self = PlayerPool.getHero();
    write("place",
          markup(20, COLOR_RICH::Green, "X：" + std::to_string(self->logicPos.x) + "  Y：" + std::to_string(self->logicPos.y)));
    showOthers();
    steps->removeChildren();
    bool destination = true;  // the first of the steps is the destination
    for (const Step& step : self->stepList) {
      if (step.x < 0) continue;
      if (std::exchange(destination, false))
        addMark(*steps, painting->TransformCood({step.x, step.y}), 20, "mark.tick", "hongqi.png");
      else dot(*steps, {step.x, step.y}, COLOR_RGB::Green, 5);
    }
  }

  Held<MapPainting> painting;
  Vec2 seen;               // the point of the painting in the middle of the window
  bool isDragged = false;  // the player's finger is on the painting
  Timer scrolling;         // runs while he holds a button that moves the painting
  MapNames names;
  std::vector<std::pair<Rect, MapCell>> gates;  // areas of the gates' marks and names in the painting, each with the gate's cell
  Node *marks, *steps, *others, *hero;          // layers of the painting, from the lowest
  int tab = 0;                                  // the chosen list
  int chosen = -1;                              // row of the list; -1: none
};

GoalRow::GoalRow(const char* layout, WorldMap* page) : Row(layout), page(page) {
  onTap("row", [this] { this->page->choose(index(), entry()); });
}
void GoalRow::draw(const Goal& goal) {
  const bool chosen = page->isChosen(index());
  widget<Image>("row")->wear(chosen ? "row.on" : "row.off");
  write("name", markup(22, chosen ? COLOR_RICH::PaleGold : COLOR_RICH::White, plainText(goal.name)));
}

Slot<WorldMap> page;

}  // namespace

NodeRef UI_WorldMap() { return page.open(); }
