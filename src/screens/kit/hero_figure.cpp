#include "screens/kit/hero_figure.h"

#include <algorithm>

#include "base/effects.h"
#include "base/looks.h"
#include "engine/whole_frame.h"
#include "screens/kit/magic_circle.h"
#include "state/buffs.h"
#include "state/companions.h"
#include "state/cultivation.h"
#include "state/function_gate.h"
#include "state/king_equipment.h"
#include "state/magic_circles.h"
#include "state/observed.h"
#include "state/powers.h"
#include "state/user_config.h"
#include "state/wardrobe.h"
#include "world/figure.h"

namespace {

constexpr int ofWomen = 1000, bareMan = 401101, bareWoman = 402101;
constexpr int lordOfTheCity = 300001, champion = 300002;  // statuses that give the hero a weapon of their own
constexpr int ofLord = 411104, ofChampion = 411107;

struct Layer {
  int look;
  int z = 2;
  bool golden = false;
  int opacity = 255;
  bool flourishes = true;  // an armed hero first swings his weapon
  bool operator==(const Layer&) const = default;
};

std::string clip(int look, std::string_view action) {
  return "Role_Action/" + std::to_string(look) + "/" + std::string(action) + "/A0";
}

struct Appearance {
  std::string drawing;  // our own picture of the hero's class
  std::vector<Layer> layers;
  bool armed = false;
  Finery finery;  // the hero's looks on our own picture, if the operator's animations are missing
  int circle = 0;
  bool operator==(const Appearance&) const = default;
};

bool isMan(const HeroRecord& hero) { return hero.sex == 1; }
int bodyOf(const HeroRecord& hero) { return isMan(hero) ? bareMan : bareWoman; }
std::string drawingOf(const HeroRecord& hero) {
  constexpr const char* classes[] = {"warrior", "mage", "taoist"};
  return std::string(classes[hero.job]) + (isMan(hero) ? "_male" : "_female");
}
int lookOn(const HeroRecord& hero, const ItemRecord& item) {
  return mydb_item_equip_tbl[item.dwBaseID][isMan(hero) ? "面板男外观|PanleLookStyles" : "面板女外观|PanleLookStyles"];
}

// Determines all looks of a hero.
class Composer {
 public:
  Composer(const HeroRecord& hero, const Items& worn) : hero(hero), worn(worn) {
    seen.drawing = drawingOf(hero);
    if (const int being = wardrobe(YG_WHOLE)) {
      seen.finery.wholeBody = being;
      seen.layers.push_back({.look = being, .flourishes = false});
      return;
    }
    if (isOwn()) seen.circle = shownCircle();
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) addPosition(position);
    seen.finery.armed = seen.armed || seen.finery.weapon;  // a look for the weapon is seen even if the king's is hidden
    if (!dressed) seen.layers.push_back({robe() ? robe() : bodyOf(hero)});
    seen.finery.fashion = robe();
    addWings();
    addDragonSoul();
  }

  Appearance seen;

 private:
  bool isOwn() const { return hero.id == PlayerPool.heroId; }
  // The level of a feature. For another player's hero, the server has told it when the player looked at that hero (OtherInfo).
  int level(const Growing& feature, int place = 0) const {
    if (isOwn()) return feature.level(place);
    const auto told = OtherInfo->features.find(feature.rules.function);
    if (told == OtherInfo->features.end()) return 0;
    const auto level = told->second.find(place);
    return level == told->second.end() ? 0 : level->second;
  }

  // The look of a wardrobe row. The table has the looks for men; those for women follow from them.
  int ofWardrobe(int row) const {
    const int look = row ? int(mydb_yigui_tbl[row]["人物面板资源id"]) : 0;
    return look && !isMan(hero) ? look + ofWomen : look;
  }
  // The look that is chosen for a slot of the wardrobe; 0 none.
  int wardrobe(YiguiType slot) const {
    const auto chosen = hero.Yigui.find(slot);
    if (chosen == hero.Yigui.end()) return 0;
    return slot == YG_WHOLE ? int(mydb_yigui_tbl[chosen->second]["人物面板资源id"]) : ofWardrobe(chosen->second);
  }
  // The look of a robe that covers all clothes.
  int robe() const {
    if (const int chosen = wardrobe(YG_FASHION)) return chosen;
    if (const int look = level(fashion, shownLook)) return ofWardrobe(look);
    return fashion.rules.row(0, level(fashion, shownFashion))[isMan(hero) ? "面板模型外观男" : "面板模型外观女"];
  }

  std::optional<ItemRecord> wornAt(const WearPlace& place) const {
    if (isOwn() && place.location == LocationType::KINGCAST) return kingPieceAt(place.position);
    const auto found = std::ranges::find_if(worn, [&](const ItemRecord& piece) {
      const std::optional<WearPlace> own = placeOf(piece.dwBaseID);
      // The player's own hero may wear a piece of the king's equipment among his other equipment.
      return isOwn() ? own && own->position == place.position : own == place;
    });
    return found == worn.end() ? std::nullopt : std::optional(*found);
  }
  // Whether the king's equipment is visible: its owner can hide the weapon and the clothes.
  bool showsKings(int position) const {
    if (!isOwn()) return true;
    if (position == EQUIP_POS_WEAPON) return isSwitchedOn(USERCONFIG_KINGCASTWEAPON);
    return position != EQUIP_POS_SUIT || isSwitchedOn(USERCONFIG_KINGCASTCLOTH);
  }

  void addPosition(int position) {
    const auto everyday = wornAt({LocationType::EQUIP, position}), kings = wornAt({LocationType::KINGCAST, position});
    if (!everyday && !kings) return;
    const bool isWeapon = position == EQUIP_POS_WEAPON, isSuit = position == EQUIP_POS_SUIT;
    const bool kingsSeen = kings && showsKings(position);
    const bool covers = kingsSeen && (!everyday || isWeapon || isSuit);
    int look = covers ? lookOn(hero, *kings) : everyday ? lookOn(hero, *everyday) : 0;
    if (isWeapon) seen.armed = everyday || kingsSeen;
    if (isSuit && robe()) look = robe();
    if (isWeapon) look = weaponInHand(look);
    if (look <= 0) return;  // clothes without a look: the bare body stays visible
    const bool golden = isGolden(isWeapon, look, everyday ? *everyday : *kings);
    if (isWeapon) seen.finery.golden = golden;
    dressed = dressed || isSuit;
    seen.layers.push_back({look, isWeapon ? 3 : 2, golden});
  }

  int weaponInHand(int look) {
    for (const BuffRecord& buff : buffsOf(hero.id))
      if (buff.statusid == lordOfTheCity || buff.statusid == champion)
        look = seen.finery.weapon = (buff.statusid == champion ? ofChampion : ofLord) + (isMan(hero) ? 0 : ofWomen);
    if (const int divine = wardrobe(YGT_SHENWU)) look = seen.finery.weapon = divine;
    return look;
  }
  bool isGolden(bool isWeapon, int look, const ItemRecord& item) const {
    if (wardrobe(YGT_SHENWU)) return isWeapon && isOwn() && WardrobeInfo->shenwushowgold;
    return item.EatLevel > 0 && look != ofLord && look != ofLord + ofWomen;
  }

  void addWings() {
    constexpr int behind = 0, gauzy = 215;
    if (const int chosen = wardrobe(YG_WING)) {
      seen.finery.wings = chosen;
      seen.layers.push_back({.look = chosen, .z = behind, .opacity = gauzy});
    } else {
      const Growing& wings = powerOf(features::wings).growing;
      const int grown = wings.rules.row(0, level(wings, shownWings))["人物面板资源ID"];
      if (!grown) return;
      seen.finery.wings = grown;
      seen.layers.push_back({.look = isMan(hero) ? grown : grown + ofWomen, .z = behind});
    }
  }

  void addDragonSoul() {
    if (isOwn() && !FunctionOpen.GetbOpenByFunctionId(dragonSoul.rules.function)) return;
    const int soul = mydb_longhun_tbl[level(dragonSoul)]["龙魂特效资源"];
    if (!soul) return;
    seen.finery.dragonSoul = soul;
    seen.layers.push_back({.look = soul, .z = 3, .flourishes = false});
  }

  const HeroRecord& hero;
  const Items& worn;
  bool dressed = false;
};

Appearance inKingsEquipment(const HeroRecord& hero) {
  Appearance seen{.drawing = drawingOf(hero)};
  const auto look = [&hero](const std::optional<ItemRecord>& piece) { return piece ? lookOn(hero, *piece) : 0; };
  if (look(kingPieceAt(EQUIP_POS_SUIT)) <= 0) seen.layers.push_back({.look = bodyOf(hero), .z = 0});
  for (int slot = 0; slot < kingSlots; ++slot) {
    const std::optional<ItemRecord> piece = kingPieceAt(slot);
    const bool isWeapon = slot == EQUIP_POS_WEAPON;
    if (isWeapon) seen.armed = seen.finery.armed = piece.has_value();
    if (look(piece) > 0) seen.layers.push_back({.look = look(piece), .z = isWeapon ? 2 : 1});
  }
  return seen;
}

Held<Node> play(const Layer& layer, std::string_view action, std::function<void()> then = {}) {
  const Held<Node> animation = load_Ani2D(clip(layer.look, action), then ? 0 : -1, bool(then), then);
  if (layer.golden) FUN_Shader_GoldWeapon(animation);
  animation->setOpacity(layer.opacity);
  return animation;
}

class Standing : public Node {
 public:
  Standing(Appearance shown, Size stand) : shown(std::move(shown)) {
    setSize(stand);
    setAnchor({0, 0});
    if (this->shown.circle) layCircle();
    if (std::ranges::any_of(this->shown.layers, [](const Layer& layer) { return isDrawn(clip(layer.look, "stand")); })) compose();
    else drawFigure();
  }
  const Appearance shown;

  // All layers appear together.
  void drawTree(Painter& painter) const override {
    const auto draw = [&] { Node::drawTree(painter); };
    if (isThere) draw();
    else isThere = painter.together(draw);
  }

 private:
  // Adds the magic circle that the hero has chosen at his feet.
  void layCircle() {
    const Held<Node> circle = magicCircle(shown.circle, size().width * 0.92f);
    if (isDrawn(circleClip(shown.circle))) circle->setScale(0.6f);
    else circle->setScale(1, 0.3f);  // our own picture is seen from above
    circle->setPosition(centre().x, ground);
    add(circle);
  }

  void compose() {
    const Held<Node> figure = make<Node>();
    figure->setPosition(centre().x, ground + feetBelowMiddle);
    add(figure);
    for (const Layer& layer : shown.layers) {
      if (shown.armed && layer.flourishes && isDrawn(clip(layer.look, "show")))
        figure->add(play(layer, "show",
                         [figure = NodeRef(figure), layer] {
                           nextFrameIsWhole();  // the layer stays visible
                           figure->add(play(layer, "stand"), layer.z);
                         }),
                    layer.z);
      else figure->add(play(layer, "stand"), layer.z);
    }
  }

  void drawFigure() {
    const Held<Figure> figure = make<Figure>(shown.drawing, shown.finery);
    figure->play("stand");
    figure->setScale(size().height / figure->size().height);
    figure->setPosition(centre());
    add(figure);
  }

  static constexpr float ground = 14;  // where the feet are, above the lower edge
  mutable bool isThere = false;
};

void place(const Appearance& now, const NodeRef& stand) {
  const auto& there = stand->children();
  if (const auto* before = there.empty() ? nullptr : dynamic_cast<const Standing*>(there.front().get());
      before && before->shown == now)
    return;
  if (!there.empty()) nextFrameIsWhole();  // no frame without a figure
  stand->removeChildren();
  stand->addNew<Standing>(now, stand->size());
}

}  // namespace

void standUp(const HeroRecord& hero, const Items& worn, NodeRef stand) { place(Composer(hero, worn).seen, stand); }
void standInFashion(const HeroRecord& hero, int look, NodeRef stand) {
  place({.drawing = drawingOf(hero), .layers = {{.look = look}}, .finery = {.fashion = look}}, stand);
}
void standInKingsEquipment(const HeroRecord& hero, NodeRef stand) { place(inKingsEquipment(hero), stand); }
