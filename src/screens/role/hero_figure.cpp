/*
 * Chooses animation layers from a hero's record, his worn items and his statuses, and puts them on
 * a panel's stand. The constructor of Model settles the looks, isDrawn asks whether there is a
 * clip for them, and addTo turns them into nodes. Without a clip, standUp falls back to a figure
 * of the class, scaled to the height of the stand. Model refers to the record and the items
 * without copying them, so it mustn't outlive them.
 */
#include "screens/role/hero_figure.h"

#include <algorithm>

#include "base/effects.h"
#include "base/figure.h"
#include "base/function_gate.h"
#include "base/looks.h"
#include "engine/action.h"
#include "engine/image.h"
#include "screens/kit/magic_circle.h"
#include "state/buffs.h"
#include "state/cultivation.h"
#include "state/magic_circles.h"
#include "state/wardrobe.h"

namespace {

// The looks of men and women lie ofWomen apart: 401101 + 1000 = 402101. The weapons that come with
// a status follow the same rule.
constexpr int ofWomen = 1000, bareMan = 401101, bareWoman = 402101;
constexpr int lordOfTheCity = 300001, champion = 300002;  // statuses that bring a weapon of their own

struct Layer {
  int look;
  int z = 2;
  bool golden = false;
  int opacity = 255;
};

std::string clip(int look, std::string_view action) {
  return "Role_Action/" + std::to_string(look) + "/" + std::string(action) + "/A0";
}

class Model {
 public:
  Model(const HeroRecord& hero, const Items& worn) : hero(hero), worn(worn) {
    // A look in YG_WHOLE replaces everything else: no piece, wings or soul is added, and armed
    // stays false, so that addTo plays only the stand clip.
    if (const int skin = wardrobe(YG_WHOLE)) {
      layers.push_back({skin});
      return;
    }
    bool dressed = false;
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) {
      // A piece of either kind of equipment can fill the position. If worn holds both, the first
      // one in its order is drawn, so the caller decides by that order which one is seen.
      const auto item = std::ranges::find_if(worn, [position](const ItemRecord& piece) {
        const std::optional<WearPlace> place = placeOf(piece.dwBaseID);
        return place == WearPlace{LocationType::EQUIP, position} ||
               place == WearPlace{LocationType::KINGCAST, position};
      });
      if (item == worn.end()) continue;
      armed = armed || position == EQUIP_POS_WEAPON;
      const bool drawn = add(position, *item);
      dressed = dressed || (drawn && position == EQUIP_POS_SUIT);
    }
    // A suit that was drawn already carries the fashion, which add put in place of its look.
    // Without one, the fashion or the bare body has to be added here, or the figure would have no
    // body.
    if (!dressed) {
      const int fashion = wardrobe(YG_FASHION);
      layers.push_back({fashion ? fashion : hero.sex == 1 ? bareMan : bareWoman});
    }
    constexpr int behind = 0, inFront = 3, gauzy = 215;
    if (const int wings = wardrobe(YG_WING)) layers.push_back({wings, behind, false, gauzy});
    if (const int soul = hero.id == PlayerPool.heroId ? dragonSoulEffect() : 0) layers.push_back({soul, inFront});
  }

  // One layer with a stand clip is enough. The figure of the class appears only if no layer has
  // one.
  bool isDrawn() const {
    return std::ranges::any_of(layers,
                               [](const Layer& layer) { return Effect_LL_Ani(clip(layer.look, "stand")); });
  }

  // An armed hero draws his weapon first.
  void addTo(Node& figure) const {
    for (const Layer& layer : layers) {
      if (armed && Effect_LL_Ani(clip(layer.look, "show")))
        figure.add(play(layer, "show",
                        [figure = NodeRef(figure), layer] { figure->add(play(layer, "stand"), layer.z); }),
                   layer.z);
      else
        figure.add(play(layer, "stand"), layer.z);
    }
  }

 private:
  // What the wardrobe shows in place of what he wears; 0 nothing.
  int wardrobe(YiguiType slot) const {
    const auto chosen = hero.Yigui.find(slot);
    const int look =
        chosen == hero.Yigui.end() || !chosen->second ? 0 : mydb_yigui_tbl[chosen->second]["人物面板资源id"];
    // A look in YG_WHOLE serves both sexes as it is. 0 must stay 0, without the offset, because
    // callers test it for "nothing chosen".
    return look && slot != YG_WHOLE && hero.sex != 1 ? look + ofWomen : look;
  }

  static int dragonSoulEffect() {
    const int level = dragonSoul.level();
    if (level == 0 || !FunctionOpen.GetbOpenByFunctionId(dragonSoul.rules.function)) return 0;
    return mydb_longhun_tbl[level]["龙魂特效资源"];
  }

  // Whether there is anything to see of it.
  bool add(int position, const ItemRecord& item) {
    int look = mydb_item_equip_tbl[item.dwBaseID][hero.sex == 1 ? "面板男外观|PanleLookStyles"
                                                                : "面板女外观|PanleLookStyles"];
    bool golden = item.EatLevel > 0;
    if (position == EQUIP_POS_SUIT)
      if (const int fashion = wardrobe(YG_FASHION)) look = fashion;
    if (position == EQUIP_POS_WEAPON) {
      constexpr int ofLord = 411104, ofChampion = 411107;
      // What comes later wins: a status replaces the look of the weapon, the last matching one if
      // there are several, and the wardrobe replaces both. A female champion gets 411107 + 1000 =
      // 412107. Gold stays only if the item had it and no matching status is lordOfTheCity's.
      for (const BuffRecord& buff : buffsOf(hero.id)) {
        if (buff.statusid != lordOfTheCity && buff.statusid != champion) continue;
        look = (buff.statusid == champion ? ofChampion : ofLord) + (hero.sex == 1 ? 0 : ofWomen);
        golden = golden && buff.statusid == champion;
      }
      if (const int divine = wardrobe(YGT_SHENWU)) {
        look = divine;
        golden = false;
      }
    }
    if (look > 0) layers.push_back({look, position == EQUIP_POS_WEAPON ? 3 : 2, golden});
    return look > 0;
  }

  static Held<Node> play(const Layer& layer, std::string_view action, std::function<void()> then = {}) {
    const Held<Node> animation = load_Ani2D(clip(layer.look, action), then ? 0 : -1, bool(then), then);
    if (layer.golden) FUN_Shader_GoldWeapon(animation);
    animation->setOpacity(layer.opacity);
    return animation;
  }

  const HeroRecord& hero;
  const Items& worn;
  bool armed = false;
  std::vector<Layer> layers;
};

// The magic circle that the player has chosen lies at his hero's feet.
void layCircle(int type, NodeRef stand) {
  const Held<Node> circle = magicCircle(type, stand->size().width * 0.92f);
  if (!Effect_LL_Ani(circleClip(type))) circle->setScale(1, 0.3f);  // drawn from above, it seems to lie on the ground
  constexpr float fromGround = 14;
  circle->setPosition(stand->centre().x, fromGround);
  stand->add(circle);
}

}  // namespace

void standUp(const HeroRecord& hero, const Items& worn, NodeRef stand) {
  stand->removeChildren();
  if (const int circle = hero.id == PlayerPool.heroId ? shownCircle() : 0) layCircle(circle, stand);
  const Model model(hero, worn);
  if (model.isDrawn()) {
    const Held<Node> figure = make<Node>();
    figure->setPosition(stand->centre());
    stand->add(figure);
    return model.addTo(*figure);
  }
  // hero.job is the index, so the order must follow the job numbers 0 to 2. Job 1 with sex 1 gives
  // "mage_male".
  constexpr const char* classes[] = {"warrior", "mage", "taoist"};
  const Held<Figure> figure =
      make<Figure>(std::string(classes[hero.job]) + (hero.sex == 1 ? "_male" : "_female"));
  figure->play("stand");
  figure->setScale(stand->size().height / figure->size().height);
  figure->setPosition(stand->centre());
  stand->add(figure);
}
