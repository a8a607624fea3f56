/*
 * Keeps the picture of the current map in step with the records of the roles on it. Messages about
 * roles change only the records in PlayerPool. Once per frame the map node lets the roles walk,
 * matches its figures to the records and moves the view after the hero. Touches on the map become
 * a tap on a role, a walk to a cell or steering while the finger stays down. enterMap() has to set
 * up the map before the view can follow anybody.
 */
#include "base/world.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "base/ground.h"
#include "base/map.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "engine/action.h"
#include "engine/animated.h"
#include "engine/image.h"
#include "engine/label.h"

namespace {

// enterMap() finds the two nodes in the map layer by these tags, and MapCls() removes them by the
// same.
constexpr int mapTag = 1, crowdTag = 2;
constexpr Vec2 screenMiddle{designSize.width / 2, designSize.height / 2};

// The picture of one role, whose record it shares, so the record outlives its removal from the
// list until the figure is gone too. It changes only when renew() is called.
class RoleFigure : public Node {
 public:
  explicit RoleFigure(std::shared_ptr<const Role> role) : role(std::move(role)) {
    // The anchor is the middle of the lower edge, so the node's position is where the feet stand.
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

  // Compares the records themselves, not their numbers: a new record under an old number needs a
  // new figure.
  bool shows(const std::shared_ptr<Role>& other) const { return role == other; }

  bool covers(Vec2 screen) const override { return Rect{0, -16, 64, 120}.contains(ownPoint(screen)); }
  // The scene's y falls towards the lower edge, so a role at -500 gets depth 500 and stands before
  // one at -300.
  int depth() const { return static_cast<int>(-role->sencePos.y); }

  void renew(float seconds) {
    setPosition(role->sencePos);
    body->show(drawing());
    // The hero's own name field goes first if it is filled. The label is written only when the
    // name differs from the last one written, not in every frame.
    const auto* hero = dynamic_cast<const HeroRecord*>(role.get());
    if (const std::string& now = hero && !hero->strName.empty() ? hero->strName : role->fullname;
        now != written) {
      written = now;
      name->setStyle({1, 18, nameColour()});
      name->write(plainText(written));
    }
    mark->setVisible(GetSeletedTarget() == role->id);
    // Directions 0 and 4 keep the side that he faced last; 1 to 3 show the drawing as it is, 5 to
    // 7 mirrored.
    if (role->dir % 4) body->setScale(role->dir < 4 ? 1 : -1, 1);
    // At rest the time returns to 0, and with it the sine, so he stands upright on the ground.
    time = role->state == "run" ? time + seconds : 0;
    const float step = std::sin(time * 12);
    body->setPosition(32, std::abs(step) * 5);
    body->setRotation(step * 2);
  }

 private:
  const char* drawing() const {
    constexpr const char* classes[] = {"skin/figures/map_warrior.png", "skin/figures/map_mage.png",
                                       "skin/figures/map_taoist.png"};
    if (role->pType == Role::npc) return "skin/figures/map_npc.png";
    if (role->pType == Role::monster) return "skin/figures/map_monster.png";
    // A job outside 0 to 2 gets the nearest drawing instead of reading beyond the table.
    return classes[std::clamp(role->job, 0, 2)];
  }
  Colour nameColour() const {
    if (role->pType == Role::npc) return {255, 226, 130, 255};
    if (role->pType == Role::monster) return {255, 170, 150, 255};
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
    addScenery(crowd);
    onTouch([this](Node&, const Touch& touch) { touched(touch); });
    setPressZoom(0);
  }

  bool covers(Vec2) const override { return true; }

  void pass(float seconds) override {
    // What happens at the end of his walk may take the hero or the whole map away.
    for (const auto& [id, role] : PlayerPool.playerList)
      if (id != PlayerPool.heroId) role->walk(seconds);
    // Steering goes before the hero's walk, so that a step chosen now begins in this same frame.
    steer(seconds);
    PlayerPool.getHero()->walk(seconds);
    // If the walk has taken the map out of its layer, there is nothing left to draw or follow.
    if (!parent()) return;
    renewFigures(seconds);
    if (const RoleRef<HeroRecord> hero = PlayerPool.getHero())
      lookAt(hero->sencePos, 1 - std::exp(-8 * seconds));
  }

  // Brings a place of the scene to the middle of the screen, as far as the map's edges allow.
  void lookAt(Vec2 place, float share = 1) {
    // Cell centres lie on multiples of the cell size, so the map's edges are half a cell beyond
    // the outermost centres. Half a screen is then taken off on each side. If the map is smaller
    // than the screen, the limits cross and the map is centred instead. The aim is 40 above the
    // feet, towards the middle of the figure.
    const float side = static_cast<float>(nowMap().side);
    const auto within = [](float wanted, float low, float high) {
      return low > high ? (low + high) / 2 : std::clamp(wanted, low, high);
    };
    const Vec2 low{-cellSize.width / 2, -(side - 0.5f) * cellSize.height};
    const Vec2 high{(side - 0.5f) * cellSize.width, cellSize.height / 2};
    const Vec2 goal{within(place.x, low.x + screenMiddle.x, high.x - screenMiddle.x),
                    within(place.y + 40, low.y + screenMiddle.y, high.y - screenMiddle.y)};
    eye = eye + (goal - eye) * share;
    if (length(goal - eye) < 0.2f) eye = goal;  // a world at rest needs no new picture
    setPosition(screenMiddle - eye);
    crowd->setPosition(screenMiddle - eye);
  }

  void draw(Painter& painter) const override { drawGround(painter); }

 private:
  void renewFigures(float seconds) {
    // Figures without a current record must go before the loop below, which would otherwise keep
    // using them for a new record with the same number.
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
    // A finger that has moved this far steers at once, and lifting it is no longer a tap.
    if (length(touch.point - touch.start) > 24) heldFor = steeringDelay;
    finger = held ? std::optional(touch.point) : std::nullopt;
    if (held) return;
    // A finger lifted after 0.1 seconds in place is a tap; after 0.3 seconds it has been steering,
    // and the hero halts. A touch that ends in another way than by lifting is never a tap.
    if (heldFor >= steeringDelay)
      PlayerPool.getHero()->stopRun();
    else if (touch.phase == Phase::ended)
      tapped(touch.point);
  }

  void tapped(Vec2 point) {
    const RoleFigure* front = nullptr;
    int role = 0;
    // Where figures overlap, the foremost takes the tap. The hero is left out, so a tap on him
    // reaches what is behind.
    for (const auto& [id, figure] : figures)
      if (id != PlayerPool.heroId && figure->covers(point) && (!front || figure->z() > front->z()))
        front = figure.get(), role = id;
    if (front) return PlayerPool.getPlayerById(role)->touchevent();
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (!hero->isAbleMove()) return;
    const MapCell cell = cellAt(ownPoint(point));
    hero->runByAStar(cell.x, cell.y);
    // The ring goes to the front of the step list rather than to the tapped cell, and none appears
    // if the list is empty.
    if (!hero->stepList.empty()) markGoal({hero->stepList.front().x, hero->stepList.front().y});
  }

  void markGoal(MapCell cell) {
    Image& mark = addNew<Image>();
    mark.show("skin/ground/ring.png");
    mark.setSize({96, 56});
    mark.setPosition(TransLogicPosToWorldPosVec2(cell));
    // The ring removes itself by its own action. The reference stays valid, since actions run only
    // for a node that still exists.
    mark.run(sequence({together({scaleTo(0.4f, 0.3f), fadeOut(0.4f)}), call([&mark] { mark.remove(); })}));
  }

  // While the finger is held down, the hero runs towards it.
  void steer(float seconds) {
    // The time counts only while a finger is down, and this condition is what adds it up.
    if (!finger || (heldFor += seconds) < steeringDelay) return;
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (!hero->isAbleMove()) return;
    hero->stopRun();
    // The finger is kept in screen coordinates and converted anew each time, because the map moves
    // beneath it while the hero runs.
    const MapCell here = hero->logicPos, wanted = cellAt(ownPoint(*finger));
    if (wanted == here) return;
    for (const int turn : {0, 1, -1}) {  // along what stands in his way
      const MapCell next = beside(here, directionTo(here, wanted) + turn);
      const std::vector<MapCell> way = nowWalkGrid().path(here, next);
      // Only a way of exactly one step counts. A blocked neighbour that could be reached by a
      // detour is refused, and the next direction is tried.
      if (way == std::vector{next}) return hero->stepList.addNext(way);
    }
  }

  static constexpr float steeringDelay = 0.3f;
  const NodeRef crowd;
  std::map<int, Held<RoleFigure>> figures;
  Held<RoleFigure> glimpse;  // of the hero
  Vec2 eye;                  // the place that the screen's middle shows
  std::optional<Vec2> finger;
  float heldFor = 0;
};

MapCell entrance;  // where a hero appears whose record comes after the map

}  // namespace

void enterMap(int mapId, MapCell cell) {
  // Set first, since heroAppears() puts a hero there whose record arrives later.
  entrance = cell;
  PlayerPool.removeAllPlayer(true);
  // On the same map the nodes stay and only the roles and the view change.
  if (mapId != Map_GetNowMapData().MapID) MapCls();
  changeMap(mapId);
  PlayerPool.getHero()->arrive(cell);
  auto* map = dynamic_cast<MapNode*>(G_MapLayer().child(mapTag).get());
  if (!map) {
    // The crowd has to exist before the map, whose constructor puts the scenery into it.
    const Held<Node> crowd = make<Node>();
    crowd->tag = crowdTag;
    map = &G_MapLayer().addNew<MapNode>(*crowd);
    map->tag = mapTag;
    G_MapLayer().add(crowd);
  }
  // With the full share the view jumps to the hero instead of gliding across the map. Listeners
  // are told afterwards, when everything is in place.
  map->lookAt(TransLogicPosToWorldPosVec2(cell));
  mapEntered();
}

void MapCls() {
  // Both go together, because enterMap() builds both as soon as the ground is missing.
  for (const int tag : {mapTag, crowdTag}) G_MapLayer().child(tag)->remove();
  changeMap(0);
}

Role& roleAppears(int id) {
  std::shared_ptr<Role>& role = PlayerPool.playerList[id];
  // A known role keeps its record, and thereby its figure.
  if (!role) role = std::make_shared<Role>();
  role->id = id;
  return *role;
}

HeroRecord& heroAppears(int id) {
  if (!PlayerPool.getHero() || id != PlayerPool.heroId) {
    roleLeaves(PlayerPool.heroId);
    PlayerPool.heroId = id;
    // The hero's record must be in the list before roleAppears() is called, which would otherwise
    // create a plain role there.
    PlayerPool.playerList[id] = std::make_shared<HeroRecord>();
    roleAppears(id).standAt(entrance);
  }
  return *PlayerPool.getHero();
}

void roleMoves(int id, const std::vector<MapCell>& path) {
  const RoleRef<Role> role = PlayerPool.getPlayerById(id);
  if (!role || path.empty()) return;
  constexpr int farthest = 4;
  // A new path replaces what was left of the last one.
  role->stepList.clear();
  if (id == PlayerPool.heroId) return role->standAt(path.back());
  // A role up to 4 steps from the path's start goes on from where it stands; at 5 it is put on the
  // first cell.
  if (steps(role->logicPos, path.front()) > farthest) role->standAt(path.front());
  role->stepList.addNext(path);
}

// The figure disappears with the next renewFigures().
void roleLeaves(int id) { PlayerPool.playerList.erase(id); }
