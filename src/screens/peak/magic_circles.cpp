// Magic circles, their eyes, and the traits that they give.
#include <cmath>

#include "base/covered.h"
#include "base/effects.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/kit/asker.h"
#include "screens/kit/button_words.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/magic_circle.h"
#include "screens/kit/places.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_art.h"
#include "state/function_gate.h"
#include "state/magic_circles.h"

namespace {

// Lets the player choose a circle, wake it through its eye and then cultivate it in a series of
// requests. Circles and traits are numbered from 1, while the tables and the places on the page
// count from 0. An eye at level 0 means that its circle sleeps, which changes the button, the
// price and the request. One tap starts a series, a timer takes the further steps, and a refusal,
// a lack of material or another choice ends it. A separate window tells an eye's effects and
// raises it.
constexpr Ink white{20, COLOR_RICH::White}, white18{18, COLOR_RICH::White}, gray{20, COLOR_RICH::Gray},
    green{20, COLOR_RICH::Green}, green18{18, COLOR_RICH::Green}, green24{24, COLOR_RICH::Green}, purple{20, COLOR_RICH::Purple},
    yellow{20, COLOR_RICH::Yellow};

// Entry `type - 1` belongs to a circle, so the order must match the circle numbers.
constexpr struct {
  std::string_view system;
  const char *icon, *stage;  // `stage`: the operator's picture of the ground below the circle
} looks[] = {{"坐骑", "horse", "fazhen/zuoqi"},
             {"光翼", "wings", "fazhen/guangyi"},
             {"斗魂", "beast", "fazhen/douhun"},
             {"时装", "armour", "fazhen/shizhuang"},
             {"经脉", "elements", "fazhen/jingmai"}};
constexpr struct {
  std::string_view name, effect;
  const char* icon;
} traits[] = {{"神圣战甲", "法阵的物防提升:", "buff3.png"},
              {"魔法护盾", "法阵的魔防提升:", "buff5.png"},
              {"幽灵护盾", "法阵的道防提升:", "buff6.png"},
              {"血之气息", "法阵的血量提升:", "buff4.png"},
              {"杀戮机器", "法阵的攻击力提升:", "buff2.png"}};

// Level 0 stands for a trait not gained yet, or for no further level. A trait at 0 tells its first
// level and what unlocks it, one at 2 tells levels 2 and 3, and one at its highest tells only the
// present level.
std::string traitText(int type, int trait) {
  const auto& [name, effect, icon] = traits[trait - 1];
  const CircleTrait now = traitOf(type, trait), next = nextTraitOf(type, trait);
  const auto tell = [&](const CircleTrait& told) {
    return yellow(std::string(name) + "Lv" + std::to_string(told.level)) + "\n\t" + gray(effect) +
           green(numberText(told.effect) + "%");
  };
  std::string text =
      "</Tres/UIEditor/Ostrel/fazhen/" + std::string(icon) + ",0,-12T/> " + green24(name) + "\n" + tell(now.level ? now : next);
  if (now.level && next.level) text += "\n\n" + tell(next);
  if (next.level) text += "\n\n" + gray("法阵等级达到") + green(std::to_string(next.from) + "级") + gray("解锁");
  return text;
}

// The percentage is stored in hundredths, so 1500 reads as 15%. The second number is the level up
// to which the circle can be cultivated with this eye.
std::string eyeEffect(int type, int level) {
  const TableRow row = circleEyes.rules.row(eyeOf(type), level);
  return purple(std::string(looks[type - 1].system) + "系统") + white("的基础属性百分比提升") +
         green(numberText(row["阵眼属性百分比"] / 100.) + "%,") + white("法阵培养的等级上限突破至") +
         green(row["法阵等级"] + "级");
}

// A window with an eye's effects now and at its next level. The player can raise the eye here once it is active.
class EyeTip : public Page {
 public:
  explicit EyeTip(int type) : Page("法阵阵眼"), type(type) {
    onTap("outside", [this] { close(); });
    // The price is looked up at the tap, not taken from the last drawing. The window closes in
    // both cases, whether the request is sent or the way to get the material is opened.
    onTap("upgrade", [this] {
      const Asker::Answer answered(asker);
      const Cost cost = circleEyes.costs(eyeOf(this->type))[0];
      if (covered(cost)) sendFaZhenOperate(this->type, CircleOperation::raiseEye);
      else openGainOf(cost.item);
      close();
    });
    listen(itemsChanged, [this] { update(); });
    listen(hasGrown, [this](int, int) { update(); });  // the answer to the last step may still come
    update();
  }

  // A sleeping eye shows level 1 as its next effect but no price or button, since waking it is
  // left to the main page. The label must get its new height before fitFrame() measures the
  // content.
  void update() override {
    using namespace COLOR_RICH;
    const int eye = eyeOf(type), level = circleEyes.level(eye);
    write("eye",
          green24(std::string(looks[type - 1].system) + "之灵") + "\t" + markup(22, Yellow, "Lv." + std::to_string(level)));
    std::string text = yellow("当前效果:") + (level ? eyeEffect(type, level) : gray("未激活"));
    if (!circleEyes.full(eye)) text += "\n\n" + yellow("下阶效果:") + eyeEffect(type, level + 1);
    const Ref<Label> effects = widget<Label>("effects");
    effects->write(text);
    effects->setSize({effects->size().width, std::ceil(effects->textSize().height)});
    const bool rises = level > 0 && !circleEyes.full(eye);
    show({"cost", "upgrade"}, rises);
    if (rises) showCost(*this, {"material", "held"}, circleEyes.costs(eye)[0], COLOR_RICH::Green);
    fitFrame();
  }

 private:
  // The content is arranged first because its height sets the frame's: 300 of content gives a
  // frame of 348. Centring comes last, as it depends on the new frame.
  void fitFrame() const {
    constexpr float margin = 24;
    const NodeRef all = widget("all"), frame = widget("frame");
    all->arrange();
    frame->setSize({frame->size().width, all->size().height + 2 * margin});
    all->setPosition(frame->centre());
  }

  Asker asker{*this};
  const int type;
};
Slot<EyeTip> eyeTip{[] { return eyeTip.open(1); }};

class Fazhen_Main : public GrowthPage {
 public:
  Fazhen_Main()
      : GrowthPage(magicCircles,
                   {"法阵",
                    "close",
                    "growth",
                    "art",
                    0,
                    {.act = "一键培养", .full = "已达最高等级", .anyShort = "道具不足，进阶失败", .enough = COLOR_RICH::Green}},
                   [this] { act(); }) {
    // The same request shows and hides a circle. If circle 2 is shown and 4 is chosen, one request
    // goes out for 2 and then one for 4; if 4 itself is shown, a single request hides it.
    onTap("display", [this] {
      if (const int before = shownCircle(); before && before != place) sendFaZhenOperate(before, CircleOperation::show);
      sendFaZhenOperate(place, CircleOperation::show);
    });
    // The series ends first, so that it doesn't go on spending material behind the window.
    onTap("eye", [this] {
      stop();
      PushUI(eyeTip.open(place));
    });
    for (int trait = 1; trait <= std::ssize(traits); ++trait)
      onTap(nth("trait", trait), [this, trait] { showTip(widget(nth("trait", trait)), traitText(place, trait)); });
    // Starts at the first circle that can be tended. The loop stops at the last circle without
    // testing it, so the check afterwards falls back to 1 if that one can't be tended either.
    place = 1;
    while (place < circleTypes && !canTendCircle(place)) ++place;
    if (!canTendCircle(place)) place = 1;
    all.choose(place - 1);
    update();
    every(0.1, [this] { goOn(); });
  }

 private:
  bool awake() const { return circleEyes.level(eyeOf(place)) > 0; }

  // The button has three uses: it wakes a sleeping circle, ends a running series, or starts one.
  // The first step is sent at once, and the timer's goOn() sends the later ones.
  void act() {
    if (!awake()) return sendFaZhenOperate(place, CircleOperation::raiseEye);
    if (running) return stop();
    running = true;
    cultivate();
  }
  // Without this, the timer would keep repeating a request that was turned down.
  void refused() override {
    if (running) stop();
  }
  void cultivate() const { sendFaZhenOperate(place, CircleOperation::cultivate); }
  void stop() {
    running = false;
    update();
  }

  // Takes the next step of a series, or ends the series if the hero can't pay.
  void goOn() {
    if (!running) return;
    const bool canPay = covered(feature.costs(place));
    if (!canPay) PushMsg("道具不足，进阶失败");
    // Only a lack of material gives a message. A circle that can't grow further or a page out of
    // sight ends the series silently.
    if (!canPay || !feature.canGrow(place) || !isInSight(root())) return stop();
    ask([this] { cultivate(); });  // not sent again before the answer, since the same request joins the open one
  }

  // Floats the gain since the last known value: from 40 to 55 shows 15, while a fall shows
  // nothing. The check of `gatheredBy` keeps the experience of two circles from being compared.
  void stepTaken(bool /*grown*/) override {
    const int before = std::exchange(gathered, circleExperience(place));
    if (gathered > before && gatheredBy == place) floatProgress(*widget("cultivation"), gathered - before);
  }

  void drawArt() override {
    for (int type = 1; type <= circleTypes; ++type)
      all.draw(type - 1, {.picture = "skin/icon/" + std::string(looks[type - 1].icon) + ".png",
                          .name = std::string(looks[type - 1].system) + "法阵",
                          .dot = canTendCircle(type)});
    // The stage is rebuilt only when another circle is chosen, not on each update during a series.
    if (changeTo(stageShows, place)) {
      showDrawn(*widget("stage"), {looks[place - 1].stage});
      widget("art")->removeChildren();
      const Held<Node> stage = magicCircle(place, 200);
      stage->setPosition(widget("art")->centre());
      widget("art")->add(stage);
      showIf(!isDrawn(circleClip(place)), "ring");
    }
    const int level = feature.level(place);
    write("level",
          awake() ? markup(26, COLOR_RICH::Green, "Lv." + std::to_string(level)) : markup(26, COLOR_RICH::Red, "未激活"));
    showIf(awake(), "display");
    writeOnButton(*this, "display", "display text", shownCircle() == place ? "取消显示" : "显示法阵");
    (awake() ? FUN_Shader_Close : FUN_Shader_HD)(widget("eye"));
    showIf(awake() && circleEyes.canGrow(eyeOf(place)), "eye dot");
    for (int trait = 1; trait <= std::ssize(traits); ++trait) {
      picture(nth("trait", trait), std::string("res/UIEditor/Ostrel/fazhen/") + traits[trait - 1].icon);
      (traitOf(place, trait).level ? FUN_Shader_Close : FUN_Shader_HD)(widget(nth("trait", trait)));
    }
    const int wanted = feature.next(place)["升级经验"], reached = circleExperience(place);
    showIf(awake() && wanted > 0 && feature.isOpen(place), "cultivation");
    const Ref<Image> fill = widget<Image>("progress fill");
    // The share is capped, so 150 of 100 still fills the bar exactly. The test for a positive
    // `wanted` prevents a division by zero.
    if (wanted > 0) fill->showLeft(fill->size().width * std::min(1.f, static_cast<float>(reached) / static_cast<float>(wanted)));
    write("progress text", std::to_string(reached) + "/" + std::to_string(wanted));
    // A newly chosen circle sets a fresh starting value. Other drawings leave `gathered` alone, so
    // stepTaken() can still find the difference.
    if (changeTo(gatheredBy, place)) gathered = reached;
    const int material = feature.rules.costs(feature.rules.row(place, 1))[0].item;
    iconIn(widget("material"), 0.6f).setItemData(material);
    write("held", returnNumerStr(static_cast<double>(heldOf(material))));
  }

  // The cases are tested in order: a full circle keeps the base step, a sleeping one takes the
  // eye's price, and one at its limit names the eye level that it needs. Only then does a running
  // series change the button's text.
  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    if (feature.full(place)) return step;
    if (!awake()) {
      step.act = "激活";
      step.costs = circleEyes.costs(eyeOf(place));
      step.allowed = true;
    } else if (!feature.isOpen(place)) {
      step.offered = false;
      step.hint = white18("阵眼突破") + green18(std::to_string(eyeWanted(place)) + "级") + white18("后可继续提升等级");
    } else if (running) {
      step.act = "取消培养";
    }
    // Worked out last, because waking replaces the costs. An empty price lights no dot.
    step.dot = !step.costs.empty() && covered(step.costs);
    return step;
  }

  bool running = false;
  int stageShows = 0;
  int gathered = 0, gatheredBy = 0;  // the last known experience, and the circle that it belongs to
  Places all{*this, "circles", circleTypes, [this](int chosen) {
               // Cleared before the choice changes, or the timer would carry the series over to
               // the new circle and spend its material.
               running = false;
               choose(chosen + 1);
               return true;
             }};
};

Slot<Fazhen_Main> page;
const FunctionOpener opener{features::magicCircles, [] { return page.open(); }};
const RedDot dot{"g_fazhenRedStatue", [] {
                   if (!FunctionOpen.GetbOpenByFunctionId(features::magicCircles)) return false;
                   for (int type = 1; type <= circleTypes; ++type)
                     if (canTendCircle(type)) return true;
                   return false;
                 }};

}  // namespace
