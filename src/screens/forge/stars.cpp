// Raises the stars of the positions of equipment, by attempts that may fail.
#include "base/colours.h"
#include "base/text.h"
#include "screens/forge.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/places.h"
#include "state/cultivation.h"
#include "state/items.h"
#include "world/after_image.h"

namespace {

constexpr Tag art = "art";
constexpr int positions = 8, starsOfTier = 10;
// One picture for each tier of ten stars, lowest tier first.
constexpr const char* tiers[] = {"beibao/zixing", "FB/hongqiu", "beibao/hongxing", "beibao/xiaoxing"};

// GrowthPage handles the costs and the button, and this class adds the eight positions, the row of
// stars and the chance of success. `place` is the chosen position, which the drawing, the step and
// the request all use.
class RisingStar_Main : public GrowthPage {
 public:
  RisingStar_Main()
      : GrowthPage(stars,
                   {"附魔",
                    "close",
                    "growth",
                    art,
                    0,
                    {.act = "升 星",
                     .full = "已升至满星",
                     .anyShort = "道具不足",
                     .goldShort = "金币不足",
                     .enough = COLOR_RICH::Green}},
                   [this] { send_msg_3_107(place); }) {
    mayFail = true;
    // Asks for the opposite of the present setting. The page draws the mark again when
    // afterImageChanged fires.
    onTap("after-image", [] { send_msg_3_109(!*weaponAfterImage); });
    listen(afterImageChanged, [this] { update(); });
    for (int i = 0; i < positions; ++i) {  // four on each side of the picture of the chosen position
      constexpr float left = 56, right = 524, lowest = 60, apart = 120;
      // Even numbers go left and odd ones right, two to a row: positions 0 and 1 get the height 60
      // + 3 * 120 = 420, and 6 and 7 get 60.
      all.put(i, {i % 2 ? right : left, lowest + apart * static_cast<float>(3 - i / 2)});
    }
    while (place < positions && !feature.canGrow(place)) ++place;
    // If no position can grow, the search stops at 8, and the remainder turns that into 0.
    place %= positions;
    all.choose(place);
    update();
  }

 private:
  void drawArt() override {
    for (int i = 0; i < positions; ++i) {
      const int level = feature.level(i);
      all.draw(i, {.picture = pictureOfPosition(i),
                   .name = std::string(EquipPosString[i]),
                   .level = markup(20, level ? COLOR_RICH::Green : COLOR_RICH::Red, "+" + std::to_string(level))});
    }
    picture("chosen", pictureOfPosition(place));
    // Full tiers count as the end of a tier, not the start of the next: level 10 is tier 0 with
    // ten stars lit, level 11 is tier 1 with one, and level 23 is tier 2 with three. Level 0
    // lights none.
    const int level = feature.level(place), tier = std::max(0, level - 1) / starsOfTier;
    const int lit = level == 0 ? 0 : (level - 1) % starsOfTier + 1;
    for (int i = 0; i < starsOfTier; ++i) {
      // The widget must have at least ten children, all images, in the order in which they light
      // up.
      const Ref<Image> star(dynamic_cast<Image*>(widget("stars")->childAt(i).get()));
      // Levels above 40 keep the last picture.
      star->show(std::string("res/UIEditor/Ostrel/") + tiers[std::min(tier, 3)] + ".png");
      star->setLook(i < lit ? Look::plain : Look::grey);
    }
    picture("after-image",
            *weaponAfterImage ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png" : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const std::string name(EquipPosString[place]);
    step.now = name + " +" + std::to_string(feature.level(place));
    step.next = "+" + std::to_string(feature.level(place) + 1);
    step.power = calculateAttackByAttrs(feature.total());
    step.stock = usualCosts();
    // Without a next level there is no gain to work out and no row to read the chance from.
    if (!step.then) return step;
    step.gain = calculateAttackByAttrs(*step.then) - calculateAttackByAttrs(step.gives);
    // The table holds hundredths of a percent, so 8500 is shown as 85%. From 10000 on, success is
    // certain and the text turns green.
    const double chance = feature.next(place)["成功概率"] / 100;
    step.hint = markup(20, chance >= 100 ? COLOR_RICH::Green : COLOR_RICH::Red, "成功率：" + numberText(chance) + "%");
    return step;
  }

  Places all{*this, "positions", positions, [this](int position) {
               choose(position);
               return true;
             }};
};

Slot<RisingStar_Main> page;

}  // namespace

NodeRef UI_RisingStar_Main() { return page.open(); }
