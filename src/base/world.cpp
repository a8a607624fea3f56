#include "base/world.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <optional>

#include "base/map.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "engine/action.h"
#include "engine/animated.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/painter.h"

namespace {

constexpr int mapTag = 1, crowdTag = 2;
constexpr Vec2 screenMiddle{designSize.width / 2, designSize.height / 2};

MapCell cellAt(Vec2 scene) {
  const Vec2 cell = TransSencePosToLogicPosVec2_float(scene);
  return {static_cast<int>(std::lround(cell.x)), static_cast<int>(std::lround(cell.y))};
}

// What the screen shows of the node that draws now.
Rect shownBy(const Painter& painter) {
  const Transform toNode = painter.transform().inverse();
  const Vec2 low = toNode({0, 0}), high = toNode({designSize.width, designSize.height});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Things that stand on one row of the map. Roles walk between the rows.
class SceneryRow : public Node {
 public:
  void add(const Scenery& thing) {
    const Picture* picture = findPicture("skin/ground/" + std::string(thing.drawing) + ".png");
    if (!picture) return;
    const Vec2 left = TransLogicPosToWorldPosVec2(thing.left);
    const float middle = left.x + static_cast<float>(thing.columns - 1) * cellSize.width / 2;
    const Size size = picture->size;
    things.push_back(
        {picture, {middle - size.width / 2, left.y - cellSize.height / 2, size.width, size.height}});
  }

  void draw(Painter& painter) const override {
    const Rect view = shownBy(painter);
    for (const auto& [picture, place] : things)
      if (place.x < view.right() && place.right() > view.x && place.y < view.top() && place.top() > view.y)
        painter.picture(*picture, place);
  }

 private:
  std::vector<std::pair<const Picture*, Rect>> things;
};

class RoleFigure : public Node {
 public:
  explicit RoleFigure(std::shared_ptr<const Role> role) : role(std::move(role)) {
    setAnchor({0.5f, 0});
    setSize({64, 104});
    const Vec2 feet{32, 0};
    Image& shadow = addNew<Image>();
    shadow.wear("shadow");
    shadow.setSize({72, 24});
    shadow.setPosition(feet);
    mark = &addNew<Image>();
    mark->show("skin/ground/ring.png");
    mark->setSize({96, 56});
    mark->setPosition(feet);
    body = &addNew<Image>();
    body->setSize({96, 112});
    body->setAnchor({0.5f, 0});
    name = &addNew<Label>();
    name->setSize({240, 24});
    name->setPosition(feet.x - 120, 134);
    name->setAlign(Align::centre);
  }

  bool shows(const std::shared_ptr<Role>& other) const { return role == other; }

  int depth() const { return static_cast<int>(-role->sencePos.y); }

  void renew(float seconds) {
    setPosition(role->sencePos);
    body->show(drawing());
    const auto* hero = dynamic_cast<const HeroRecord*>(role.get());
    if (const std::string& now = hero ? hero->strName : role->fullname; now != written) {
      written = now;
      name->setStyle({1, 18, nameColour()});
      name->write(plainText(written));
    }
    mark->setVisible(GetSeletedTarget() == role->id);
    if (role->dir % 4) body->setScale(role->dir < 4 ? 1 : -1, 1);
    time = role->state == "run" ? time + seconds : 0;
    const float step = std::sin(time * 12);
    body->setPosition(32, std::abs(step) * 5);
    body->setRotation(step * 2);
  }

 private:
  const char* drawing() const {
    constexpr const char* classes[] = {"skin/figures/map_warrior.png", "skin/figures/map_mage.png",
                                       "skin/figures/map_taoist.png"};
    if (role->pType == npc) return "skin/figures/map_npc.png";
    if (role->pType == monster) return "skin/figures/map_monster.png";
    return classes[std::clamp(role->job, 0, 2)];
  }
  Colour nameColour() const {
    if (role->pType == npc) return {255, 226, 130, 255};
    if (role->pType == monster) return {255, 170, 150, 255};
    return {255, 255, 255, 255};
  }

  const std::shared_ptr<const Role> role;
  Image *body, *mark;
  Label* name;
  std::string written;
  float time = 0;
};

// The ground, which takes the player's touches, and the crowd on it.
class MapNode : public Animated {
 public:
  explicit MapNode(Node& crowd) : crowd(crowd) {
    std::map<int, SceneryRow*> rows;  // by their depth; those of roles begin at 0
    for (const Scenery& thing : nowMap().scenery) {
      const int depth = thing.flat ? -1 : thing.left.y * static_cast<int>(cellSize.height) + 8;
      SceneryRow*& row = rows[depth];
      if (!row) row = &crowd.add(make<SceneryRow>(), depth);
      row->add(thing);
    }
    onTouch([this](Node&, const Touch& touch) { touched(touch); });
  }

  bool covers(Vec2) const override { return true; }

  void pass(float seconds) override {
    // What happens at the end of his walk may take the hero or the whole map away.
    for (const auto& [id, role] : PlayerPool.playerList)
      if (id != PlayerPool.heroId) role->walk(seconds);
    steer(seconds);
    PlayerPool.getHero()->walk(seconds);
    if (!parent()) return;
    renewFigures(seconds);
    look(1 - std::exp(-8 * seconds));
  }

  // Turns to the hero: by a share of the way, or at once.
  void look(float share = 1) {
    if (const RoleRef<HeroRecord> hero = PlayerPool.getHero()) {
      const float side = static_cast<float>(nowMap().side);
      const auto within = [](float wanted, float low, float high) {
        return low > high ? (low + high) / 2 : std::clamp(wanted, low, high);
      };
      const Vec2 low{-cellSize.width / 2, -(side - 0.5f) * cellSize.height};
      const Vec2 high{(side - 0.5f) * cellSize.width, cellSize.height / 2};
      const Vec2 goal{within(hero->sencePos.x, low.x + screenMiddle.x, high.x - screenMiddle.x),
                      within(hero->sencePos.y + 40, low.y + screenMiddle.y, high.y - screenMiddle.y)};
      eye = eye + (goal - eye) * share;
    }
    setPosition(screenMiddle - eye);
    crowd->setPosition(screenMiddle - eye);
  }

  void draw(Painter& painter) const override {
    const Rect view = shownBy(painter);
    const MapCell first = cellAt({view.x, view.top()}), last = cellAt({view.right(), view.y});
    const int side = nowMap().side;
    for (const auto draw : {drawGround, drawEdges})
      for (int y = std::max(first.y, 0); y <= std::min(last.y, side - 1); ++y)
        for (int x = std::max(first.x, 0); x <= std::min(last.x, side - 1); ++x) draw(painter, {x, y});
  }

 private:
  static std::optional<Ground> groundAt(MapCell cell) {
    const Map& map = nowMap();
    if (cell.x < 0 || cell.y < 0 || cell.x >= map.side || cell.y >= map.side) return {};
    return map.ground[cell.y * map.side + cell.x];
  }
  static bool isGrass(std::optional<Ground> ground) {
    return ground == Ground::grass || ground == Ground::flowers;
  }

  static Rect placeOf(MapCell cell) {
    const Vec2 middle = TransLogicPosToWorldPosVec2(cell);
    return {middle.x - cellSize.width / 2, middle.y - cellSize.height / 2, cellSize.width, cellSize.height};
  }

  static void drawGround(Painter& painter, MapCell cell) {
    static const std::array tiles{
        findPicture("skin/ground/grass.png"), findPicture("skin/ground/grass2.png"),
        findPicture("skin/ground/path.png"),  findPicture("skin/ground/stone.png"),
        findPicture("skin/ground/sand.png"),  findPicture("skin/ground/water.png"),
    };
    // Gently lighter and darker, so that wide ground doesn't look like a pattern.
    const auto x = static_cast<float>(cell.x), y = static_cast<float>(cell.y);
    const float light = 241 + 14 * std::sin(x * 0.5f + 2 * std::sin(y * 0.4f)) * std::cos(y * 0.6f);
    const auto grey = static_cast<std::uint8_t>(light);
    painter.tint({grey, grey, grey, 255});
    if (const Picture* tile = tiles[static_cast<int>(*groundAt(cell))]) painter.picture(*tile, placeOf(cell));
  }

  static void drawEdges(Painter& painter, MapCell cell) {
    constexpr int up = 0, right = 2, down = 4, left = 6;
    const Ground ground = *groundAt(cell);
    if (isGrass(ground)) return;
    const auto beside = [&](int side) { return groundAt(::beside(cell, side)); };
    const Rect place = placeOf(cell);
    painter.tint({});
    if (ground == Ground::water) {
      if (const auto above = beside(up); above && above != Ground::water) {  // the bank
        painter.rectangle({place.x, place.top() - 18, place.width, 18}, {14, 30, 44, 110});
        painter.rectangle({place.x, place.top() - 13, place.width, 13},
                          above == Ground::stone ? Colour{98, 91, 90, 255} : Colour{94, 72, 48, 255});
      }
    } else {
      for (const int side : {left, right}) {
        if (beside(side) != Ground::water) continue;
        const float edge = side == left ? place.x : place.right() - 8;  // of a bridge
        painter.rectangle({edge, place.y, 8, place.height}, {60, 52, 52, 255});
        painter.rectangle({edge + 1.5f, place.y, 5, place.height}, {168, 158, 150, 255});
      }
    }
    // Grass grows over the edge of everything else. The pictures reach a little into it, so that no gap
    // shows.
    static const Picture* const fringe = findPicture("skin/ground/fringe.png");
    static const Picture* const sideFringe = findPicture("skin/ground/fringe_side.png");
    if (!fringe || !sideFringe) return;
    const float deep = fringe->size.height, wide = sideFringe->size.width;
    if (isGrass(beside(up))) painter.picture(*fringe, {place.x, place.top() + 1 - deep, place.width, deep});
    if (isGrass(beside(down))) painter.picture(*fringe, {place.x, place.y - 1 + deep, place.width, -deep});
    if (isGrass(beside(left))) painter.picture(*sideFringe, {place.x - 1, place.y, wide, place.height});
    if (isGrass(beside(right)))
      painter.picture(*sideFringe, {place.right() + 1, place.y, -wide, place.height});
  }

  void renewFigures(float seconds) {
    std::erase_if(figures, [](const auto& entry) {
      const auto& [id, figure] = entry;
      const auto role = PlayerPool.playerList.find(id);
      if (role != PlayerPool.playerList.end() && figure->shows(role->second)) return false;
      figure->remove();
      return true;
    });
    for (const auto& [id, role] : PlayerPool.playerList) {
      Held<RoleFigure>& figure = figures[id];
      if (!figure) crowd->add(figure = make<RoleFigure>(role));
      figure->renew(seconds);
      figure->setZ(figure->depth());
      if (id != PlayerPool.heroId) continue;
      // He shines through what stands before him.
      if (!glimpse || !glimpse->shows(role)) {
        if (glimpse) glimpse->remove();
        crowd->add(glimpse = make<RoleFigure>(role), std::numeric_limits<int>::max());
        glimpse->setFade(70);
      }
      glimpse->renew(seconds);
    }
  }

  void touched(const Touch& touch) {
    const bool held = touch.phase == Phase::began || touch.phase == Phase::moved;
    if (touch.phase == Phase::began) heldFor = 0;
    if (length(touch.point - touch.start) > 24) heldFor = steeringDelay;
    finger = held ? std::optional(touch.point) : std::nullopt;
    if (held) return;
    if (heldFor >= steeringDelay)
      PlayerPool.getHero()->stopRun();
    else if (touch.phase == Phase::ended)
      tapped(touch.point);
  }

  void tapped(Vec2 point) {
    const RoleFigure* front = nullptr;
    int role = 0;
    for (const auto& [id, figure] : figures)
      if (id != PlayerPool.heroId && figure->covers(point) && (!front || figure->z() > front->z()))
        front = figure.get(), role = id;
    if (front) return PlayerPool.getPlayerById(role)->touchevent();
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (!hero->isAbleMove()) return;
    const MapCell cell = cellAt(ownPoint(point));
    hero->runByAStar(cell.x, cell.y);
    if (!hero->stepList.empty()) markGoal({hero->stepList.front().x, hero->stepList.front().y});
  }

  void markGoal(MapCell cell) {
    Image& mark = addNew<Image>();
    mark.show("skin/ground/ring.png");
    mark.setSize({96, 56});
    mark.setPosition(TransLogicPosToWorldPosVec2(cell));
    mark.run(sequence({together({scaleTo(0.4f, 0.3f), fadeOut(0.4f)}), call([&mark] { mark.remove(); })}));
  }

  // While the finger is held down, the hero runs towards it.
  void steer(float seconds) {
    if (!finger || (heldFor += seconds) < steeringDelay) return;
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (!hero->isAbleMove()) return;
    hero->stopRun();
    const MapCell here = hero->logicPos, wanted = cellAt(ownPoint(*finger));
    if (wanted == here) return;
    for (const int turn : {0, 1, -1}) {  // along what stands in his way
      const MapCell next = beside(here, directionTo(here, wanted) + turn);
      if (nowWalkGrid().path(here, next) != std::vector{next}) continue;
      hero->stepList.push_back({.x = next.x, .y = next.y});
      return;
    }
  }

  static constexpr float steeringDelay = 0.3f;
  const NodeRef crowd;
  std::map<int, Held<RoleFigure>> figures;
  Held<RoleFigure> glimpse;  // of the hero
  Vec2 eye;                  // the place in the scene that the screen's middle shows
  std::optional<Vec2> finger;
  float heldFor = 0;
};

MapCell entrance;  // where a hero appears whose record comes after the map

}  // namespace

void enterMap(int mapId, MapCell cell) {
  entrance = cell;
  PlayerPool.removeAllPlayer(true);
  if (mapId != Map_GetNowMapData().MapID) MapCls();
  changeMap(mapId);
  PlayerPool.getHero()->arrive(cell);
  auto* map = dynamic_cast<MapNode*>(G_MapLayer().child(mapTag).get());
  if (!map) {
    const Held<Node> crowd = make<Node>();
    crowd->tag = crowdTag;
    map = &G_MapLayer().addNew<MapNode>(*crowd);
    map->tag = mapTag;
    G_MapLayer().add(crowd);
  }
  map->look();
}

void MapCls() {
  for (const int tag : {mapTag, crowdTag}) G_MapLayer().child(tag)->remove();
  changeMap(0);
}

Role& roleAppears(int id) {
  std::shared_ptr<Role>& role = PlayerPool.playerList[id];
  if (!role) role = std::make_shared<Role>();
  role->id = id;
  return *role;
}

HeroRecord& heroAppears(int id) {
  if (!PlayerPool.getHero() || id != PlayerPool.heroId) {
    PlayerPool.heroId = id;
    PlayerPool.playerList[id] = std::make_shared<HeroRecord>();
    roleAppears(id).standAt(entrance);
  }
  return *PlayerPool.getHero();
}

void roleMoves(int id, const std::vector<MapCell>& path) {
  const RoleRef<Role> role = PlayerPool.getPlayerById(id);
  if (!role || path.empty()) return;
  constexpr int farthest = 4;
  role->stepList.clear();
  if (id == PlayerPool.heroId) return role->standAt(path.back());
  if (steps(role->logicPos, path.front()) > farthest) role->standAt(path.front());
  for (auto cell = path.rbegin(); cell != path.rend(); ++cell)
    role->stepList.push_back({.x = cell->x, .y = cell->y});
}

void roleLeaves(int id) { PlayerPool.playerList.erase(id); }
