// The god weapon of the hero's class, with its talents on a wheel around it. Peak talents have a wheel of their own.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/covered.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/kit/button_words.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/places.h"
#include "screens/kit/word_art.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/skills.h"
#include "state/talents.h"
#include "world/roles.h"

namespace {

constexpr int peakTalents = allTalents - wheelTalents;
// The weapons by class. Their pictures come from the operator.
constexpr struct {
  std::string_view name;
  const char *picture, *ground;
} weapons[] = {{"雷霆怒斩", "shenbing/wuqi1", "shenbing/tu11"},
               {"赤血魔剑", "shenbing/wuqi3", "shenbing/tu13"},
               {"无极逍遥", "shenbing/wuqi2", "shenbing/tu12"}};
const auto& ownWeapon() { return weapons[std::clamp(PlayerPool.getHero()->job, 0, 2)]; }

// A ring of talents around the weapon.
struct Ring {
  int count;
  Vec2 radius;
  float turned = 0;  // degrees
};
constexpr Ring wheelRings[] = {{12, {262, 244}}, {4, {92, 88}, 45}}, peakRings[] = {{5, {216, 200}}, {1, {}}};
// The talents in the order of the places on the wheel. The great ones come last, on the inner ring.
constexpr int onWheel[wheelTalents] = {1, 3, 4, 5, 6, 7, 8, 10, 11, 12, 13, 14, 2, 9, 15, 16};

TableRow skillOf(int talent, int level) { return skill_table_index(godWeapon.rules.row(talent, 1)["对应技能"], level); }
std::string iconOf(int talent) { return skillPicture(skillOf(talent, 1)["技能小图标编号|Skillssmalliconnumber"]); }

class GodSoldier_Main : public GrowthPage {
 public:
  GodSoldier_Main()
      : GrowthPage(godWeapon, {"神兵天赋", "close", "growth", "art", 0, {.act = "升级天赋", .full = "已满级"}}, [this] {
          if (place == 0 && filling.running()) return;  // the bar is still filling up for the last level
          goesOn = place == 0;
          sendShenBingOpt(place);
        }) {
    hideHud();
    for (const Places* places : {&wheel, &peak}) places->markWith("shenbing/cricle");
    showDrawn(*widget("ground"), {ownWeapon().ground});
    showDrawn(*widget("weapon"), {ownWeapon().picture});
    onTap("to weapon", [this] { chooseTalent(0); });
    onTap("to wheel", [this] { turn(); });
    place = firstThing();
    arrange(wheel, wheelRings, 0);
    arrange(peak, peakRings, wheelTalents);
    showWheel();
    chooseTalent(place);
  }

 private:
  // Returns the last talent on the wheel that can be raised now, or else the first unlocked one below its highest level.
  static int firstTalent() {
    for (int talent = wheelTalents; talent > 0; --talent)
      if (godWeapon.canGrow(talent)) return talent;
    for (int talent = 1; talent <= wheelTalents; ++talent)
      if (!godWeapon.full(talent) && godWeapon.rules.unlocked(talent)) return talent;
    return 1;
  }
  // Returns what the page shows first: the weapon (0) if it can be raised or no talent can, or else a talent.
  static int firstThing() {
    const int talent = firstTalent();
    const bool waits = godWeapon.full(0) ? godWeapon.full(talent) : !godWeapon.canGrow(talent);
    return godWeapon.canGrow(0) || waits ? 0 : talent;
  }

  static int talentAt(int node, int first) { return first ? first + node + 1 : onWheel[node]; }

  template <std::size_t rings>
  void arrange(const Places& places, const Ring (&all)[rings], int first) {
    const Vec2 middle = widget("wheel")->centre();
    int node = 0;
    for (const auto& [count, radius, turned] : all)
      for (int i = 0; i < count; ++i, ++node) {
        const float angle =
            (turned + 360.f * static_cast<float>(i) / static_cast<float>(count)) * std::numbers::pi_v<float> / 180;
        const Vec2 at = middle + Vec2{std::sin(angle) * radius.x, std::cos(angle) * radius.y};
        places.put(node, at);
        positions[talentAt(node, first)] = at;
      }
  }

  void turn() {
    if (!onPeak && !FunctionOpen.GetbOpenByFunctionId(features::peakAwakening))
      return FunctionOpen.GetMsgByFunctionId(features::peakAwakening, "巅峰天赋");
    onPeak = !onPeak;
    showWheel();
    // If the weapon is chosen, it stays chosen when the player turns to the peak's wheel.
    chooseTalent(!onPeak ? firstTalent() : place ? talentAt(0, wheelTalents) : 0);
  }
  void showWheel() const {
    showIf(!onPeak, "wheel");
    showIf(onPeak, "peak wheel");
    writeOnButton(*this, "to wheel", "to wheel text", onPeak ? "神兵天赋" : "巅峰天赋");
  }

  void chooseTalent(int talent) {
    goesOn = false;
    for (int node = 0; node < wheelTalents; ++node)
      if (talentAt(node, 0) == talent) wheel.choose(node);
    if (talent == 0 || talent > wheelTalents) wheel.choose(-1);
    peak.choose(talent > wheelTalents ? talent - wheelTalents - 1 : -1);
    choose(talent);
  }

  void drawArt() override {
    drawTalents(wheel, wheelTalents, 0);
    drawTalents(peak, peakTalents, wheelTalents);
    drawLines();
    const std::int64_t free = heldOf(GRT_TALENTPOINT);
    write("points", "剩余天赋点：" + markup(20, free > 0 ? COLOR_RICH::Green : COLOR_RICH::Red, std::to_string(free)));
    showIf(place == 0, "energy");
    show({"talent title", "talent icon"}, place != 0);
    if (place) picture("talent icon", iconOf(place));
    if (!filling.running()) tellEnergy();
    showIf(place != 0, "to weapon");
    showIf(feature.canGrow(0), "weapon dot");
    bool elsewhere = false;
    for (int talent = 1; talent <= allTalents; ++talent)
      elsewhere |= (talent > wheelTalents) != onPeak && feature.canGrow(talent);
    showIf(elsewhere && FunctionOpen.GetbOpenByFunctionId(features::peakAwakening), "wheel dot");
  }

  void drawTalents(const Places& places, int count, int first) const {
    for (int node = 0; node < count; ++node) {
      const int talent = talentAt(node, first);
      places.draw(node, {.picture = iconOf(talent),
                         .name = feature.rules.row(talent, 1)["天赋名称"],
                         .level = std::to_string(feature.level(talent)) + "/" + std::to_string(feature.highest(talent)),
                         .dot = feature.canGrow(talent),
                         .grey = !feature.level(talent) && !feature.rules.unlocked(talent)});
    }
  }

  // Draws lines from each talent to those that it needs. A line is gold if the needed level is reached.
  void drawLines() const {
    const NodeRef ground = widget("lines");
    ground->removeChildren();
    for (int talent = onPeak ? wheelTalents + 1 : 1; talent <= (onPeak ? allTalents : wheelTalents); ++talent)
      for (const TalentWish& wish : wishesOf(talent)) {
        // This condition isn't about a single talent.
        if (wish.talent == everyTalent || wish.talent < 0 || wish.talent > allTalents) continue;
        const Vec2 from = positions[wish.talent], way = positions[talent] - from;
        Fill& line = ground->addNew<Fill>(wish.met() ? Colour{255, 196, 92, 210} : Colour{110, 92, 70, 140});
        line.setSize({std::hypot(way.x, way.y), 3});
        line.setPosition(from + Vec2{way.x / 2, way.y / 2});
        line.setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
      }
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const int level = feature.level(place);
    step.power = godWeaponPower();
    step.gain = powerOf(place, level + 1) - powerOf(place, level);
    if (place == 0) {
      step.now = std::string(ownWeapon().name) + "lv." + std::to_string(level);
      step.next = "lv." + std::to_string(level + 1);
      step.act = "升级神兵";
      step.sweeps = true;
      step.dot = feature.canGrow(0);
      return step;
    }
    using namespace COLOR_RICH;
    const auto effect = [this](std::string_view title, int level) {
      return markup(22, BGold, title) + "\n" + skillOf(place, level)["技能文字说明ID|DescID"];
    };
    step.now = feature.rules.row(place, 1)["天赋名称"] + (level ? std::to_string(level) : markup(22, Red, "0")) + "级";
    step.next = "";
    step.tells = level ? effect("当前效果：", level) : effect("学习后效果：", 1);
    if (level && step.then) step.tells += "\n" + effect("下阶效果：", level + 1);
    step.act = level ? "升级天赋" : "学习天赋";
    if (const std::string missing = stillMissing(place); !missing.empty() && step.then) {
      step.tells += "\n" + markup(22, BGold, "解锁条件：") + "\n" + markup(20, Red, missing);
      step.offered = false;
      if (place <= wheelTalents) step.gain = 0;  // only peak talents promise it before
    }
    return step;
  }

  void tellEnergy() const {
    const Cost cost = feature.rules.costs(feature.full(0) ? feature.rules.row(0, 1) : feature.next(0))[0];
    const std::int64_t held = heldOf(cost.item);
    if (feature.full(0) || !cost.needed) return tellEnergy(held, feature.full(0) ? "/已满级" : "", 1);
    tellEnergy(held, "/" + std::to_string(cost.needed), static_cast<float>(held) / static_cast<float>(cost.needed));
  }
  void tellEnergy(std::int64_t held, const std::string& needed, float share) const {
    write("energy text", "神兵能量：" + std::to_string(held) + needed);
    const Ref<Image> fill = widget<Image>("energy fill");
    fill->showLeft(fill->size().width * std::min(share, 1.f));
    showGlow(panel.widget("act"), place == 0 && !filling.running() && feature.canGrow(0) ? 45106 : 0);
  }

  void refused() override { goesOn = false; }

  // Levels of the weapon are celebrated when its bar is full.
  bool shows(int other) const override { return other && other == place; }

  void stepTaken(bool /*grown*/) override {
    const int before = std::exchange(weaponLevel, feature.level(0));
    if (before < weaponLevel) fillUp(before + 1);
  }

  // Fills the bar once for each new level of the weapon, and then plays the effects. Afterwards, the weapon is raised again as
  // long as its energy lasts.
  void fillUp(int level) {
    const std::int64_t spent = feature.rules.costs(feature.rules.row(0, level))[0].needed;
    filling = ::every(everyFrame, [this, level, spent, share = 0.f](float seconds) mutable {
      share += seconds;
      if (share < 1) {
        tellEnergy(static_cast<std::int64_t>(share * static_cast<float>(spent)), "/" + std::to_string(spent), share);
        return true;
      }
      if (place == 0) {
        // Not within the button, which may be grey or hidden by now.
        const NodeRef button = panel.widget("act"), flash = widget("flash");
        flash->setPosition(flash->parent()->ownPoint(button->screenPoint(button->centre())));
        celebrateGrowth(flash, 45107);
        if (level < feature.highest(0)) celebrateGrowth(widget("growth"), 45105);
      }
      if (level < weaponLevel) {
        fillUp(level + 1);
        return false;
      }
      filling.stop();
      tellEnergy();
      if (goesOn && isInSight(root()) && feature.canGrow(0)) ask([] { sendShenBingOpt(); });
      else goesOn = false;
      return false;
    });
  }

  bool onPeak = false, goesOn = false;
  int weaponLevel = feature.level(0);  // the weapon's level that the bar has reached
  Timer filling;
  std::array<Vec2, allTalents + 1> positions;
  Places wheel{*this, "wheel", wheelTalents, [this](int node) {
                 chooseTalent(talentAt(node, 0));
                 return true;
               }};
  Places peak{*this, "peak wheel", peakTalents, [this](int node) {
                chooseTalent(talentAt(node, wheelTalents));
                return true;
              }};
};

Slot<GodSoldier_Main> page;
const FunctionOpener opener{features::weaponTalents, [] { return page.open(); }};
const RedDot dot{"g_GodSoldierRedState", [] {
                   if (!FunctionOpen.GetbOpenByFunctionId(godWeapon.rules.function)) return false;
                   const bool withPeak = FunctionOpen.GetbOpenByFunctionId(features::peakAwakening);
                   for (int place = 0; place <= (withPeak ? allTalents : wheelTalents); ++place)
                     if (godWeapon.canGrow(place)) return true;
                   return false;
                 }};

}  // namespace
