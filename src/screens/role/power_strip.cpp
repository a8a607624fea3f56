/*
 * Offers one button for each open feature of a hero, the player's own or the observed one, and
 * keeps a tip with the tapped feature's stage, fight power and attributes. A tap, a scroll, a
 * toggle and a change of observed player all go through choose, which swaps the tip, remembers the
 * list's offset and renews the buttons. The whole state is the mark, the tip, that offset and
 * whether the strip is out. The texts are built from the current state at the moment of the tap.
 */
#include "screens/role/power_strip.h"

#include <algorithm>

#include "base/screen.h"
#include "screens/kit/percent.h"
#include "screens/kit/tip_box.h"
#include "state/attribute_kinds.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/growth_total.h"
#include "state/observed.h"

namespace {

struct System {
  FunctionId function;
  const char* picture;
};
constexpr System systemsShown[] = {{features::mounts, "res/UIEditor/Zhujiemian/zuoqi.jpg"},
                                   {features::wings, "res/UIEditor/Ostrel/gongnnegyugao/guangyi.png"},
                                   {features::fashion, "res/UIEditor/Ostrel/gongnnegyugao/shizhuang.png"},
                                   {features::innerPower, "res/UIEditor/Ostrel/neigong/ngicon.png"},
                                   {features::fightSoul, "res/UIEditor/Ostrel/gongnnegyugao/douhun.png"},
                                   {features::meridians, "res/UIEditor/Ostrel/gongnnegyugao/jingmai.png"},
                                   {features::godSuits, "res/UIEditor/Zhujiemian/taozhuang.png"},
                                   {features::weaponSouls, "res/UIEditor/Ostrel/gongnnegyugao/binghun.png"},
                                   {features::dragonSoul, "res/UIEditor/Ostrel/gongnnegyugao/longhun.png"}};

using Of = PowerStrip::Of;

// For an observed player an entry in his features is enough, even one without levels. For the
// player's own hero the function gate decides.
bool isOpen(const System& system, Of whose) {
  return whose == Of::ofObserved ? OtherInfo->features.contains(system.function)
                                 : FunctionOpen.GetbOpenByFunctionId(system.function);
}

// Returns a reference, so the empty fallback has to be static. The lookup uses find because
// operator[] would add an entry, and isOpen would then take the feature for an open one.
const Levels& observedLevels(FunctionId function) {
  static const Levels none;
  const auto feature = OtherInfo->features.find(function);
  return feature == OtherInfo->features.end() ? none : feature->second;
}

std::string stageOf(const Growing& feature, const Levels& levels) {
  // The level under key 0 decides the stage. A feature without that entry is treated as level 0.
  const auto level = levels.find(0);
  const TableRow row = feature.rules.row(0, feature.known(0, level == levels.end() ? 0 : level->second));
  return row[feature.rules.title ? feature.rules.title : ""];
}

// Returns a text with the feature's stage, its fight power and its attributes.
std::string tellOf(FunctionId function, Of whose) {
  const auto& growing = everyGrowing();
  const auto feature = std::ranges::find(growing, function, [](const Growing* known) { return known->rules.function; });
  const bool observed = whose == Of::ofObserved;
  // Levels, equipment and job have to come from the same hero, because totalOf combines them.
  const LevelsOf levels = observed ? LevelsOf(observedLevels) : LevelsOf(levelsOf);
  const Items worn = observed ? OtherInfo->worn : EquipInfo.getPlayerWearedEquip();
  const int job = observed ? OtherInfo->hero.job : PlayerPool.getHero()->job;
  // A function that isn't among the growing features gives no attributes, so the return below also
  // keeps stageOf from dereferencing the end iterator.
  const Attributes gives = feature == growing.end() ? Attributes() : totalOf(**feature, levels, job, worn);
  if (gives.empty())
    return markup(24, COLOR_RICH::Yellow,
                  function == features::godSuits      ? "穿戴神装可获得属性"
                  : function == features::weaponSouls ? "穿戴对应装备可获得属性"
                                                      : "升阶后可获得属性");
  const std::string title = function == features::godSuits      ? "神装属性"
                            : function == features::weaponSouls ? "兵魂属性"
                                                                : stageOf(**feature, levels(function));
  std::string text =
      markup(24, COLOR_RICH::BGold, title) + markup(24, COLOR_RICH::Yellow, "\n战斗力 ：" + std::to_string(powerFor(job, gives)));
  // The two kinds skipped here are left out of the list only; powerFor above has already received
  // them with the others.
  for (const auto& [type, value] : gives)
    if (type != ATAT_DAMAGEUPMONSTER && type != ATAT_PVE_DAMAGEDOWN)
      text += markup(22, COLOR_RICH::White, "\n" + std::string(AffixexToAttrTypeStr[type]) + " ：" + exactValue(type, value));
  return text;
}

struct Offered {
  System system;
  bool chosen;
};
class SystemButton : public Row<Offered> {
 public:
  explicit SystemButton(const std::function<void(FunctionId, NodeRef button)>& choose) : Row("战力构成") {
    // Passes its own root along, so that the tip can be placed at this button.
    onTap("system", [this, choose] { choose(entry().system.function, &root()); });
  }
  void draw(const Offered& offered) override {
    picture("system", offered.system.picture);
    showIf(offered.chosen, "chosen");
  }
};

}  // namespace

PowerStrip::PowerStrip(const Widgets& panel, Of whose) : panel(panel), whose(whose) {
  update();
  // Compares offsets so that a scroll event without a real move leaves the tip open. The lambda
  // needs this->panel because the plain name would mean the constructor's parameter, which isn't
  // captured.
  panel.list("power systems")->onScroll([this] {
    if (chosen && this->panel.list("power systems")->offset() != offset)
      choose(features::none);  // the tip would point at another one
  });
}

void PowerStrip::update() {
  // The player's own hero keeps his mark and tip while the buttons are renewed. Both branches end
  // in draw.
  if (whose == Of::ofObserved) choose(features::none);  // the tip may be about another player
  else draw();
}

void PowerStrip::draw() {
  std::vector<Offered> open;
  for (const System& system : systemsShown)
    if (isOpen(system, whose)) open.push_back({system, system.function == chosen});
  panel.list("power systems")
      .renew<SystemButton>(std::move(open), {.gap = 4},
                           std::function([this](FunctionId function, NodeRef button) { choose(function, button); }));
}

// The mark is set before the tip and the buttons are made, since both read it. Tapping the marked
// button again doesn't clear it but builds its tip anew, with current numbers.
void PowerStrip::choose(FunctionId function, NodeRef button) {
  chosen = function;
  offset = panel.list("power systems")->offset();
  tip->remove();
  tip = chosen ? showLastingTip(button, tellOf(chosen, whose), 333) : NodeRef();
  draw();
}

// The dragon soul alone doesn't count: a hero with nothing else gets false, though draw would list
// it. With wings as well the result is true and both buttons appear.
bool PowerStrip::hasAny(Of whose) {
  return std::ranges::any_of(
      systemsShown, [whose](const System& system) { return system.function != features::dragonSoul && isOpen(system, whose); });
}

// The direction is flipped first because slide reads it.
void PowerStrip::toggle() {
  out = !out;
  choose(features::none);
  slide();
}
void PowerStrip::fold() {
  if (out) toggle();
}

// With a width of 400 the sheet moves from -400 to 0 on the way out and from 0 to -400 on the way
// back. It starts from the end point even if an earlier slide was only half done.
void PowerStrip::slide() {
  const NodeRef clip = panel.widget("power strip"), sheet = clip->childAt(0);
  const float width = clip->size().width, height = sheet->position().y;
  constexpr float seconds = 0.6f;
  // Stops the earlier slide together with its final call, which could otherwise hide a strip that
  // is opening again.
  sheet->stopActions();
  clip->setVisible(true);
  clip->setEnabled(out);  // no taps while the strip slides back
  sheet->setPosition(out ? -width : 0, height);
  sheet->run(sequence({moveTo(seconds, {out ? 0 : -width, height}).ease(Ease::exponentialOut),
                       call([clip, shown = out] { clip->setVisible(shown); })}));
}
