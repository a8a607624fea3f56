#include "world/world.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <optional>

#include "base/colours.h"
#include "base/connection.h"
#include "base/debug_switches.h"
#include "base/effects.h"
#include "base/notices.h"
#include "base/random.h"
#include "base/resource_ids.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "base/text.h"
#include "engine/action.h"
#include "engine/animated.h"
#include "engine/change.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "world/after_image.h"
#include "world/fame_icon.h"
#include "world/figure.h"
#include "world/follower.h"
#include "world/ground.h"
#include "world/ground_tap.h"
#include "world/map.h"

namespace {

const Table mydb_zuoqi_tbl{"zuoqi"};

constexpr int mapTag = 1, crowdTag = 2;
constexpr Vec2 screenMiddle{designSize.width / 2, designSize.height / 2};

// The picture of a role on the map, its size, and the height of its name.
struct Looks {
  std::string drawing;
  Size size{96, 112};
  float nameHeight = 134;
  bool isBoss = false;
};

Looks looksOf(const Role& role) {
  constexpr const char* classes[] = {"map_warrior", "map_mage", "map_taoist"};
  if (role.pType == Role::npc) {
    const Cell thing = mydb_npcgen_tbl[role.crettypeid]["形象|Figure"];  // some NPCs are things, such as a notice board
    const std::string picture = figurePicture(thing, "map_npc");
    if (picture != thing) return {picture};
    if (picture.starts_with("skin/figures/")) return {picture, {96, 144}, 160};  // a statue
    return {picture, {72, 72}, 96};
  }
  if (role.pType == Role::player)
    return {figurePicture({}, std::string(classes[std::clamp(role.job, 0, 2)]) + (role.sex ? "" : "_female"))};
  if (role.pType == Role::loot) {
    const char* icon = role.crettypeid == GRT_GOLD ? "coin" : role.crettypeid == GRT_YB ? "ingot" : "gift";
    return {"skin/icon/" + std::string(icon) + ".png", {40, 40}, 64};
  }
  constexpr int boss = 2;
  const TableRow row = mydb_monster_tbl[role.crettypeid];
  Looks looks{figurePicture(row["形象|Figure"], "map_monster")};
  if (row["Type"] == boss) looks = {looks.drawing, {144, 168}, 190, true};
  return looks;
}

Colour nameColour(const Role& role, bool isBoss) {
  if (role.pType == Role::npc) return {255, 226, 130, 255};
  if (role.pType == Role::loot) return COLOR_RICH_QUALITY_RGB[mydb_item_base_tbl[role.crettypeid]["道具阶数|nQuality"]];
  if (isBoss) return COLOR_RGB::Orange;
  const std::string_view relation = GetRelation(role);
  if (role.pType == Role::monster) return relation == friendly ? COLOR_RGB::Green : Colour{255, 170, 150, 255};
  if (role.infamy == Role::greyName) return {184, 184, 190, 255};  // legible on grass and stone
  if (relation == hostile || role.infamy) return COLOR_RGB::Red;
  return relation == friendly && role.id != PlayerPool.heroId ? COLOR_RGB::Blue : COLOR_RGB::White;
}

class RoleFigure : public Node {
 public:
  explicit RoleFigure(std::shared_ptr<const Role> shown)
      : role(std::move(shown)), looks(looksOf(*role)), blows(role->blowsStruck) {
    setAnchor({0.5f, 0});
    setSize({64, 104});
    Image& shadow = addNew<Image>();
    shadow.wear("shadow");
    shadow.setSize({looks.size.width * 0.75f, looks.size.width * 0.25f});
    shadow.setPosition(feet);
    mark = &addNew<Image>();
    mark->show("skin/ground/ring.png");
    mark->setSize({looks.size.width, looks.size.width * 0.58f});
    mark->setPosition(feet);
    mount = &addNew<Image>();
    mount->setSize({120, 140});
    mount->setAnchor({0.5f, 0});
    mount->setPosition(feet);
    mount->setVisible(false);
    body = &addNew<Image>();
    body->setSize(looks.size);
    body->setAnchor({0.5f, 0});
    name = &addLabel(looks.nameHeight);
  }

  bool shows(const std::shared_ptr<Role>& other) const { return role == other; }
  const Role& shown() const { return *role; }

  bool covers(Vec2 screen) const override {
    return role->alive() && Rect{0, -16, 64, looks.nameHeight - 14}.contains(ownPoint(screen));
  }
  bool showsHealth() const { return visible() && lifeBar && lifeBar->visible(); }
  // The area from the top of the body to the top of the name.
  Rect head() const {
    constexpr float width = 120;
    const float low = looks.size.height * 0.6f + seat(), high = looks.nameHeight + (guild ? 22 : 0) + seat();
    const Vec2 corner = screenPoint({feet.x - width / 2, low});
    return {corner.x, corner.y, width, high - low};
  }
  Rect bodyPlace() const {
    const Vec2 corner = screenPoint({feet.x - looks.size.width / 2, 0});
    return {corner.x, corner.y, looks.size.width, looks.size.height + seat()};
  }
  // The area in which damage numbers rise.
  Rect blowPlace() const {
    constexpr float width = 140, height = 118;
    const Vec2 corner = screenPoint({feet.x - width / 2, looks.size.height + seat()});
    return {corner.x, corner.y, width, height};
  }
  int depth() const { return static_cast<int>(-role->sencePos.y); }
  Vec2 crown() const { return position() + Vec2{0, looks.size.height + seat()}; }

  void renew(float seconds) {
    setPosition(role->sencePos);
    body->show(looks.drawing);
    writeNames();
    showFame();
    mark->setVisible(GetSeletedTarget() == role->id);
    showLife();
    showArrow();
    ride();
    if (role->dir % 4)
      for (Image* const turned : {body, mount}) turned->setScale(role->dir < 4 ? 1 : -1, 1);
    pose(seconds);
  }

  // The area of the name and the guild above it, in the scene.
  Rect namePlace() const {
    const float width = name->textSize().width;
    return {position().x - width / 2, position().y + name->position().y - nameLine, width, nameLine + (guild ? 22 : 0)};
  }
  void raiseName() { name->moveBy(0, nameLine); }
  bool showsName() const { return name->visible(); }
  void showName(bool shown) {
    name->setVisible(shown);
    if (guild) guild->setVisible(shown);
  }
  // Whether the name gives way to others in a crowd.
  bool isOneOfMany() const { return role->pType == Role::monster && !looks.isBoss && GetSeletedTarget() != role->id; }

  void flinch() { hurt = 0.15f; }

  bool isInMotion() const { return role->state == "run" || lean > 0; }
  Held<Image> afterImage() const {  // a copy of the present picture, which stays behind
    Held<Image> image = make<Image>();
    image->show(looks.drawing);
    image->setSize(looks.size);
    image->setAnchor(body->anchor());
    image->setPosition(position() + body->position() - feet);
    image->setRotation(body->rotation());
    image->setScale(body->scale().x, 1);
    return image;
  }

 private:
  Label& addLabel(float height) {
    Label& label = addNew<Label>();
    label.setSize({240, 24});
    label.setPosition(feet.x - 120, height + seat());
    label.setAlign(Align::centre);
    return label;
  }

  void writeNames() {
    const auto* hero = dynamic_cast<const HeroRecord*>(role.get());
    const std::string& now = hero && !hero->strName.empty() ? hero->strName : role->fullname;
    const Colour colour = nameColour(*role, looks.isBoss);
    if (now != written || colour != nameTint) {
      written = now;
      name->setStyle({1, 18, nameTint = colour});
      name->write(plainText(written));
    }
    const std::string shownGuild = NO_GUILDS ? "" : role->szClanName;
    if (shownGuild == writtenGuild) return;
    writtenGuild = shownGuild;
    if (!guild) guild = &addLabel(looks.nameHeight + 22);
    guild->setStyle({1, 16, {190, 214, 190, 255}});
    guild->write(writtenGuild.empty() ? "" : "[" + plainText(writtenGuild) + "]");
  }

  void showFame() {
    const bool bears = role->id == PlayerPool.heroId && *bearsFameIcon;
    if (fame) fame->setVisible(bears);
    if (!bears) return;
    if (!fame) {
      fame = &name->addNew<Image>();
      fame->name = "fame";
      fame->wear("icon.trophy");
      fame->setSize({24, 24});
    }
    fame->setPosition(name->centre() + Vec2{name->textSize().width / 2 + 16, 0});
  }

  // Shows the health bar of roles that are hurt or selected.
  void showLife() {
    constexpr float width = 68;
    const bool fights = role->pType == Role::player || role->pType == Role::monster;
    const bool shown = fights && role->alive() && role->dwMaxHP > 0 &&
                       (looks.isBoss || role->nNowHp < role->dwMaxHP || GetSeletedTarget() == role->id);
    if (lifeBar) lifeBar->setVisible(shown);
    if (!shown) return;
    if (!lifeBar) {
      lifeBar = &addNew<Fill>(Colour{20, 10, 8, 200});
      lifeBar->setSize({width + 4, 9});
      lifeBar->setPosition(feet.x, looks.nameHeight - 28 + seat());
      life = &lifeBar->addNew<Fill>();
      life->setAnchor({0, 0});
      life->setPosition(2, 2);
    }
    life->setTint(GetRelation(*role) == hostile ? Colour{232, 62, 44, 255} : Colour{84, 206, 84, 255});
    const float share = static_cast<float>(role->nNowHp) / static_cast<float>(role->dwMaxHP);
    life->setSize({width * std::clamp(share, 0.f, 1.f), 5});
  }

  // Puts the role on its mount, and raises its name accordingly.
  void ride() {
    const auto* hero = dynamic_cast<const HeroRecord*>(role.get());
    const int grade = hero && hero->alive() ? hero->rideid : 0;
    if (grade == ridden) return;
    const float before = seat();
    ridden = grade;
    mount->setVisible(ridden);
    if (ridden) mount->show("res/UIEditor/Ostrel/zuoqi/" + mydb_zuoqi_tbl[ridden]["面板展示资源ID"] + ".png");
    for (Node* const above : std::initializer_list<Node*>{name, guild, lifeBar})
      if (above) above->moveBy(0, seat() - before);
  }

  float seat() const { return ridden ? 48 : 0; }  // height of the saddle

  void showArrow() {
    const auto* hero = dynamic_cast<const HeroRecord*>(role.get());
    const std::optional<float> angle = hero ? hero->dirArrow : std::nullopt;
    if (arrow) arrow->setVisible(angle.has_value());
    if (!angle) return;
    if (!arrow) {
      arrow = &addNew<Image>();
      arrow->wear("arrow.right");
      arrow->setSize({48, 48});
    }
    arrow->setPosition(feet + Vec2{std::cos(*angle) * 88, 40 + std::sin(*angle) * 66});
    arrow->setRotation(-*angle * 180 / std::numbers::pi_v<float>);
  }

  // Animates the picture: it bobs while the role walks, leans forward in a blow, turns red when the role is hit, and lies down
  // when it is dead.
  void pose(float seconds) {
    if (role->pType == Role::loot) return body->setPosition(feet);
    constexpr float blowTime = 0.24f;
    if (changeTo(blows, role->blowsStruck)) lean = blowTime;
    time = role->state == "run" ? time + seconds : 0;
    const float step = std::sin(time * 12);
    const float turn = static_cast<float>(role->dir) * std::numbers::pi_v<float> / 4;
    const float forward = 18 * std::sin(lean / blowTime * std::numbers::pi_v<float>);
    const float gallop = std::abs(step) * 5;
    mount->setPosition(feet + Vec2{0, gallop});
    body->setPosition(feet + Vec2{std::sin(turn) * forward, seat() + gallop + std::cos(turn) * forward});
    body->setRotation(role->alive() ? step * 2 : -84 * body->scale().x);
    body->setTint(hurt > 0 ? Colour{255, 110, 90, 255} : Colour{255, 255, 255, 255});
    lean = std::max(lean - seconds, 0.f);
    hurt = std::max(hurt - seconds, 0.f);
  }

  static constexpr Vec2 feet{32, 0};
  static constexpr float nameLine = 20;
  const std::shared_ptr<const Role> role;
  const Looks looks;
  Image *body, *mount, *mark, *arrow = nullptr, *fame = nullptr;
  Label *name, *guild = nullptr;
  Fill *lifeBar = nullptr, *life = nullptr;
  std::string written, writtenGuild;
  Colour nameTint;
  int blows;
  float time = 0, lean = 0, hurt = 0;
  int ridden = 0;  // the grade of the mount; 0: on foot
};

// What a blow looks like where it hits: a slash for warriors, a burst for magic, unless the skill has a look of its own.
struct BlowLight {
  std::string_view picture;
  Colour colour;
  bool upright = false;  // it stands on the ground or comes from the sky
};
BlowLight lightOf(int skill, int job) {
  constexpr std::string_view slash = "skin/effects/slash.png", burst = "skin/effects/rays.png",
                             flames = "skin/effects/flames.png";
  constexpr BlowLight byClass[] = {{slash, {255, 240, 205, 255}}, {burst, {255, 160, 80, 255}}, {burst, {140, 255, 170, 255}}};
  constexpr std::pair<int, BlowLight> bySkill[] = {
      {10800, {slash, {255, 130, 50, 255}}},                            // 炎龙斩
      {20200, {"skin/effects/bolt.png", {205, 175, 255, 255}, true}},   // 惊雷
      {20300, {flames, {255, 130, 50, 255}, true}},                     // 火墙
      {20400, {"skin/effects/frost.png", {150, 220, 255, 255}, true}},  // 寒冰阵
      {20700, {flames, {255, 90, 60, 255}, true}},                      // 陨星
      {21900, {flames, {255, 170, 60, 255}, true}},                     // 天火焚城
      {30400, {burst, {190, 140, 255, 255}}},                           // 镇魂咒
  };
  const auto* const own = std::ranges::find(bySkill, skill, &std::pair<int, BlowLight>::first);
  return own == std::end(bySkill) ? byClass[job] : own->second;
}

// The map on the screen: the ground, which takes the player's touches, and all roles on it.
class MapNode : public Animated {
 public:
  explicit MapNode(Node& crowd) : crowd(crowd) {
    addScenery(crowd);
    onTouch([this](Node&, const Touch& touch) { touched(touch); });
    setPressZoom(0);
  }

  bool covers(Vec2) const override { return true; }

  void pass(float seconds) override {
    // The hero walks last: an order at the end of his walk may remove him or the whole map.
    for (const auto& [id, role] : PlayerPool.playerList)
      if (id != PlayerPool.heroId) role->walk(seconds);
    steer(seconds);
    PlayerPool.getHero()->walk(seconds);
    if (!parent()) return;
    renewFigures(seconds);
    renewWeather();
    if (const RoleRef<HeroRecord> hero = PlayerPool.getHero())
      lookAt(cameraPlace.value_or(hero->sencePos), 1 - std::exp(-8 * seconds));
  }

  // Moves the view so that this point of the scene is in the middle of the screen, as far as the map's edges allow.
  void lookAt(Vec2 place, float share = 1) {
    const float side = static_cast<float>(nowMap().side);
    const auto within = [](float wanted, float low, float high) {
      return low > high ? (low + high) / 2 : std::clamp(wanted, low, high);
    };
    // The view may go beyond the map's edges by the width of the HUD's panels, so that no role is hidden behind them.
    constexpr float quests = 400, skills = 280, icons = 230, menus = 220;
    const float end = safeArea().x - visibleArea().x;
    const Vec2 low{-cellSize.width / 2 - quests - end, -(side - 0.5f) * cellSize.height - menus};
    const Vec2 high{(side - 0.5f) * cellSize.width + skills + end, cellSize.height / 2 + icons};
    const Vec2 half{visibleArea().width / 2, visibleArea().height / 2};
    const Vec2 goal{within(place.x, low.x + half.x, high.x - half.x), within(place.y + 40, low.y + half.y, high.y - half.y)};
    eye = eye + (goal - eye) * share;
    if (length(goal - eye) < 0.2f) eye = goal;  // stops the camera, so that a world at rest needn't be drawn anew
    setPosition(screenMiddle - eye);
    crowd->setPosition(screenMiddle - eye);
  }

  void draw(Painter& painter) const override { drawGround(painter); }

  // The roles with a visible health bar, and as the last one the hero himself. Empty if no other role has one.
  std::vector<const RoleFigure*> fighters() const {
    std::vector<const RoleFigure*> found;
    const RoleFigure* hero = heroFigure();
    if (!hero) return found;
    for (const auto& [id, figure] : figures)
      if (figure.get() != hero && figure->showsHealth()) found.push_back(figure.get());
    if (!found.empty()) found.push_back(hero);
    return found;
  }
  const RoleFigure* heroFigure() const {
    const auto hero = figures.find(PlayerPool.heroId);
    return hero == figures.end() ? nullptr : hero->second.get();
  }

  // Shows damage numbers only for blows from or to the hero.
  void show(const Blow& blow) {
    const auto target = figures.find(blow.target);
    if (target == figures.end()) return;
    if (blow.damage > 0) {
      target->second->flinch();
      flash(*target->second, blow);
    }
    if (NO_BLOOD) return;
    const bool hitsHero = blow.target == PlayerPool.heroId;
    if (!hitsHero && blow.attacker != PlayerPool.heroId) return;
    const std::string amount = std::to_string(std::abs(std::int64_t{blow.damage}));
    if (blow.damage < 0) return rise(*target->second, 24, COLOR_RGB::Green, "+" + amount);
    if (blow.damage == 0) return rise(*target->second, 22, COLOR_RGB::Gray, "闪避");
    const std::string loss = (hitsHero ? "-" : "") + amount;
    if (blow.critical) return rise(*target->second, 38, hitsHero ? COLOR_RGB::Red : Colour{255, 196, 60, 255}, "暴击 " + loss);
    rise(*target->second, 26, hitsHero ? COLOR_RGB::Red : COLOR_RGB::White, loss);
  }

 private:
  // Snow falls on the screen, not on the map.
  void renewWeather() {
    if (CC_ABLE_WEATHER && !weather) crowd->add(weather = Create_Particle("飘雪"), std::numeric_limits<int>::max());
    if (!CC_ABLE_WEATHER && weather) std::exchange(weather, {})->remove();
    if (!weather) return;
    const Rect area = visibleArea();
    weather->setScale(std::max(area.width / designSize.width, area.height / designSize.height));
    weather->setPosition(eye - screenMiddle + Vec2{area.x, area.y});
  }

  void renewFigures(float seconds) {
    std::erase_if(figures, [this](const auto& entry) {
      const auto& [id, figure] = entry;
      const auto role = PlayerPool.playerList.find(id);
      if (role != PlayerPool.playerList.end() && figure->shows(role->second)) return false;
      leave(*figure);
      return true;
    });
    std::erase_if(followers, [](const auto& entry) {
      if (PlayerPool.playerList.contains(entry.first)) return false;
      entry.second->remove();
      return true;
    });
    for (const auto& [id, role] : PlayerPool.playerList) {
      const bool shown = canBeSeen(*role) && (!NO_PU || role->pType != Role::player || id == PlayerPool.heroId);
      if (!role->follower.empty()) {
        Held<ArtifactFollow>& follower = followers[id];
        if (!follower) crowd->add(follower = make<ArtifactFollow>(role->sencePos));
        follower->follow(*role, seconds);
        follower->setVisible(shown);
      }
      Held<RoleFigure>& figure = figures[id];
      const bool isNew = !figure;
      if (isNew) crowd->add(figure = make<RoleFigure>(role));
      figure->renew(seconds);
      if (isNew && role->pType == Role::loot) findRoomForName(*figure);
      if (isNew) untilNames = 0;
      figure->setZ(figure->depth());
      figure->setVisible(shown);
      if (id != PlayerPool.heroId) continue;
      leaveAfterImage(*figure, seconds);
      if (const int before = std::exchange(heroLevel, role->dwLevel); before && before < heroLevel) celebrate(*figure);
      // A hero behind scenery or other roles shines through them.
      if (!glimpse || !glimpse->shows(role)) {
        if (glimpse) glimpse->remove();
        crowd->add(glimpse = make<RoleFigure>(role), std::numeric_limits<int>::max());
        glimpse->setOpacity(70);
      }
      glimpse->renew(seconds);
    }
    if ((untilNames -= seconds) > 0) return;
    untilNames = 0.1f;
    thinOutNames();
  }

  // Of monsters that crowd together, only those show their names that have room. A hidden name needs more room to come back, and
  // doesn't push others away, so that none flickers while they walk.
  void thinOutNames() const {
    std::vector<Rect> taken;
    std::vector<RoleFigure*> monsters;
    for (const auto& [id, figure] : figures) {
      if (!figure->visible()) continue;
      if (figure->isOneOfMany()) {
        monsters.push_back(figure.get());
      } else {
        figure->showName(true);
        taken.push_back(figure->namePlace());
      }
    }
    std::ranges::stable_partition(monsters, &RoleFigure::showsName);
    for (RoleFigure* const monster : monsters) {
      const Rect place = monster->namePlace();
      const float gap = monster->showsName() ? 4 : 12;
      const Rect needed{place.x - gap, place.y - gap, place.width + 2 * gap, place.height + 2 * gap};
      monster->showName(std::ranges::none_of(taken, [&](const Rect& other) { return meet(needed, other); }));
      if (monster->showsName()) taken.push_back(place);
    }
  }

  // Stacks the names of items that lie close together, so that they don't overlap.
  void findRoomForName(RoleFigure& loot) const {
    std::vector<Rect> taken;
    for (const auto& [id, other] : figures)
      if (other.get() != &loot && other->shown().pType == Role::loot) taken.push_back(other->namePlace());
    std::ranges::sort(taken, {}, &Rect::y);  // so that the name never comes back to one that it has passed
    for (const Rect& place : taken)
      while (meet(place, loot.namePlace())) loot.raiseName();
  }

  void leaveAfterImage(const RoleFigure& hero, float seconds) {
    constexpr float apart = 0.08f, lasts = 0.4f;
    if (!*weaponAfterImage || !hero.isInMotion() || (sinceAfterImage += seconds) < apart) return;
    sinceAfterImage = 0;
    Image& image = crowd->add(hero.afterImage(), hero.z() - 1);
    image.setTint({255, 206, 110, 255});
    image.setOpacity(130);
    image.run(sequence({fadeOut(lasts), call([&image] { image.remove(); })}));
  }

  void celebrate(const RoleFigure& hero) {
    rise(hero, 40, {255, 220, 110, 255}, "升级！");
    const Held<Node> light = load_Ani2D("Effect_Action/45022", 0, true);
    light->setPosition(hero.position() + Vec2{0, 56});
    crowd->add(light, std::numeric_limits<int>::max());
  }

  // Removes a figure: dead roles fade away, and loot that the hero picks up flies to him.
  void leave(RoleFigure& figure) {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const Role& role = figure.shown();
    const auto end = call([&figure] { figure.remove(); });
    if (role.pType == Role::loot && steps(role.logicPos, hero->logicPos) <= 1) {
      rise(figure, 22, nameColour(role, false), plainText(role.fullname));
      figure.run(sequence({together({moveTo(0.25f, hero->sencePos + Vec2{0, 50}), scaleTo(0.25f, 0.3f)}), end}));
    } else if (!role.alive()) {
      figure.run(sequence({fadeOut(0.6f), end}));
    } else {
      figure.remove();
    }
  }

  // Draws the effect of a blow. Magic from afar flies to its target first.
  void flash(const RoleFigure& target, const Blow& blow) {
    const RoleRef<Role> attacker = PlayerPool.getPlayerById(blow.attacker);
    const int job = attacker && attacker->pType == Role::player ? std::clamp(attacker->job, 0, 2) : 0;
    const BlowLight look = lightOf(blow.skill, job);
    const Vec2 middle = target.position() + Vec2{0, 56};
    const bool flies = job != 0 && !look.upright && steps(attacker->logicPos, target.shown().logicPos) > 1;
    constexpr float flight = 0.12f;
    if (flies) {
      Image& ball = addLight("skin/glow.png", look.colour, 56);
      ball.setPosition(attacker->sencePos + Vec2{0, 56});
      ball.run(sequence({moveTo(flight, middle), call([&ball] { ball.remove(); })}));
    }
    Image& light = addLight(look.picture, look.colour, blow.critical ? 168 : 120);
    light.setPosition(middle);
    if (!look.upright) light.setRotation(++flashes % 2 ? 10.f : 190.f);
    light.setScale(0);
    light.run(sequence({wait(flies ? flight : 0), call([&light] { light.setScale(0.5f); }),
                        scaleTo(0.09f, 1.1f).ease(Ease::exponentialOut), fadeOut(look.upright ? 0.3f : 0.16f),
                        call([&light] { light.remove(); })}));
  }
  Image& addLight(std::string_view picture, Colour colour, float side) {
    Image& light = crowd->add(make<Image>(), std::numeric_limits<int>::max());
    light.show(picture);
    light.setTint(colour);
    light.setAdditive(true);
    light.setSize({side, side});
    return light;
  }

  // Shows words that rise from a role's head and fade.
  void rise(const RoleFigure& from, float size, Colour colour, std::string_view words) {
    constexpr Size box{320, 48};
    Label& label = crowd->add(make<Label>(), std::numeric_limits<int>::max());
    label.setStyle({2, size, colour});
    label.setSize(box);
    label.setAlign(Align::centre);
    label.setVertical(Align::centre);
    label.write(words);
    const float aside = static_cast<float>(randomNumber(-24, 24));
    label.setPosition(from.crown() + Vec2{aside - box.width / 2, box.height});
    label.run(::moveBy(0.9f, {0, 70}).ease(Ease::exponentialOut));
    label.run(sequence({wait(0.5f), fadeOut(0.4f), call([&label] { label.remove(); })}));
  }

  // The finger that has touched the ground last leads the hero. If another one still rests there after taps, it leads him again
  // as soon as it moves on.
  void touched(const Touch& touch) {
    constexpr float farEnough = 24;
    const bool held = touch.phase == Phase::began || touch.phase == Phase::moved;
    if (touch.phase == Phase::began) {
      if (finger) resting = finger;
      fingerCame = touch.start;
      heldFor = 0;
    }
    if (touch.start != fingerCame) {
      if (finger || !held || !resting || length(touch.point - *resting) <= farEnough) return;
      fingerCame = touch.start;
      heldFor = steeringDelay;
    }
    if (length(touch.point - touch.start) > farEnough) heldFor = steeringDelay;
    finger = held ? std::optional(touch.point) : std::nullopt;
    if (held) return;
    if (heldFor >= steeringDelay) PlayerPool.getHero()->stopRun();
    else if (touch.phase == Phase::ended) tapped(touch.point);
  }

  void tapped(Vec2 point) {
    const RoleFigure* front = nullptr;
    int role = 0;
    for (const auto& [id, figure] : figures)
      if (id != PlayerPool.heroId && figure->visible() && figure->covers(point) && (!front || figure->z() > front->z())) {
        front = figure.get();
        role = id;
      }
    if (front) return PlayerPool.getPlayerById(role)->touchevent();
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (!hero->isAbleMove()) return;
    const MapCell cell = cellAt(ownPoint(point));
    if (takesGroundTap && takesGroundTap(cell)) return;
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
    for (const int turn : {0, 1, -1}) {  // if the straight way is blocked, one step to either side
      const MapCell next = beside(here, directionTo(here, wanted) + turn);
      const std::vector<MapCell> way = nowWalkGrid().path(here, next);
      if (way == std::vector{next}) return hero->stepList.addNext(way);
    }
  }

  static constexpr float steeringDelay = 0.3f;
  const NodeRef crowd;
  std::map<int, Held<RoleFigure>> figures;
  std::map<int, Held<ArtifactFollow>> followers;
  Held<RoleFigure> glimpse;  // the copy of the hero that shines through what covers him
  Held<Node> weather;
  int heroLevel = 0;
  float sinceAfterImage = 0;
  float untilNames = 0;  // seconds until the monsters' names find their room anew
  int flashes = 0;
  Vec2 eye;  // the scene point in the middle of the screen
  std::optional<Vec2> finger;
  std::optional<Vec2> resting;  // where the finger was that has led him before the present one
  Vec2 fingerCame;
  float heldFor = 0;
};

MapCell entrance;  // the hero's cell, for the case that his record arrives after the map
bool mapHeld = false;
std::optional<int> nextMap;  // a change of map that waits (holdMap)

void showMap(int mapId) {
  const MapCell cell = entrance;
  const bool isAnother = mapId != Map_GetNowMapData().MapID;
  if (isAnother) MapCls();
  // A hero who has come through a gate continues his walk. One who was taken here stops.
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (isAnother && !hero->stepList.empty() && hero->stepList.back().x >= 0) hero->stopRun();
  changeMap(mapId);
  if (isAnother || hero->logicPos != cell) hero->arrive(cell);  // the same place told twice doesn't stop a walk
  auto* map = dynamic_cast<MapNode*>(G_MapLayer().child(mapTag).get());
  if (!map) {
    const Held<Node> crowd = make<Node>();
    crowd->tag = crowdTag;
    map = &G_MapLayer().addNew<MapNode>(*crowd);
    map->tag = mapTag;
    G_MapLayer().add(crowd);
  }
  map->lookAt(TransLogicPosToWorldPosVec2(cell));
  if (isAnother) mapChanged();
  mapEntered();
}

}  // namespace

void enterMap(int mapId, MapCell cell) {
  entrance = cell;
  mapToldAt = runTime();
  const bool isFirst = !Map_GetNowMapData().MapID && !nextMap;
  if (!isFirst) PlayerPool.removeAllPlayer(true);  // roles that were told before the first map stand on it
  if (mapHeld) nextMap = mapId;
  else showMap(mapId);
}

void holdMap(bool hold) {
  mapHeld = hold;
  if (hold || !nextMap) return;
  const int mapId = *nextMap;
  nextMap.reset();
  if (isConnected()) showMap(mapId);  // otherwise the player has left the game meanwhile
}

void MapCls() {
  for (const int tag : {mapTag, crowdTag}) G_MapLayer().child(tag)->remove();
  CancelNowSelected();  // on the next map the same id may belong to another role
  changeMap(0);
}

bool isFriend(const Role& role) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  return (role.ClanID && role.ClanID == hero->ClanID) || (role.dwGroupId && role.dwGroupId == hero->dwGroupId);
}
bool canBeSeen(const Role& role) {
  return !(role.feature_state.hidden || role.wuyinflag) || isFriend(role) || GetRelation(role) == friendly;
}

Role& roleAppears(int id) {
  std::shared_ptr<Role>& role = PlayerPool.playerList[id];
  if (!role) role = std::make_shared<Role>();
  role->id = id;
  return *role;
}

HeroRecord& heroAppears(int id) {
  if (!PlayerPool.getHero()) {
    PlayerPool.playerList[id] = std::make_shared<HeroRecord>();
    roleAppears(id).standAt(entrance);
  } else if (id != PlayerPool.heroId) {  // the server has given the hero a new id
    PlayerPool.playerList[id] = PlayerPool.playerList[PlayerPool.heroId];
    roleAppears(id);
    roleLeaves(PlayerPool.heroId);
  }
  PlayerPool.heroId = id;
  return *PlayerPool.getHero();
}

void roleMoves(int id, const std::vector<MapCell>& path) {
  const RoleRef<Role> role = PlayerPool.getPlayerById(id);
  if (!role || path.empty()) return;
  constexpr int farthest = 4;
  role->stepList.clear();
  if (id == PlayerPool.heroId) return role->standAt(path.back());
  if (steps(role->logicPos, path.front()) > farthest) role->standAt(path.front());
  role->stepList.addNext(path);
}

void roleStruck(const Blow& blow) {
  if (NO_DMGMSG) return;
  const RoleRef<Role> attacker = PlayerPool.getPlayerById(blow.attacker);
  const RoleRef<Role> target = PlayerPool.getPlayerById(blow.target);
  if (attacker && target && blow.damage >= 0) {
    attacker->face(target->logicPos);
    ++attacker->blowsStruck;
  }
  if (auto* map = dynamic_cast<MapNode*>(G_MapLayer().child(mapTag).get())) map->show(blow);
}

namespace {
std::vector<Rect> inFight(Rect (RoleFigure::*place)() const) {
  const auto* map = dynamic_cast<const MapNode*>(G_MapLayer().child(mapTag).get());
  std::vector<Rect> places;
  if (map)
    for (const RoleFigure* fighter : map->fighters()) places.push_back((fighter->*place)());
  return places;
}
}  // namespace
std::vector<Rect> headsInFight() {
  std::vector<Rect> heads = inFight(&RoleFigure::head);
  if (!heads.empty()) heads.pop_back();  // without the hero's own
  return heads;
}
std::vector<Rect> bodiesInFight() { return inFight(&RoleFigure::bodyPlace); }
std::vector<Rect> blowsInFight() { return inFight(&RoleFigure::blowPlace); }

void roleLeaves(int id) { PlayerPool.playerList.erase(id); }
