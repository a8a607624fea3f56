#include "screens/role/power_strip.h"

#include <algorithm>

#include "base/function_gate.h"
#include "base/screen.h"
#include "screens/kit/percent.h"
#include "screens/kit/tip_box.h"
#include "state/attribute_kinds.h"
#include "state/growing.h"

namespace {

constexpr int suit = 27, weaponSoul = 78, dragonSoul = 81;  // function ids

struct System {
  int function;
  const char* picture;
};
constexpr System systemsShown[] = {{17, "res/UIEditor/Zhujiemian/zuoqi.jpg"},
                                   {60, "res/UIEditor/Ostrel/gongnnegyugao/guangyi.png"},
                                   {69, "res/UIEditor/Ostrel/gongnnegyugao/shizhuang.png"},
                                   {47, "res/UIEditor/Ostrel/neigong/ngicon.png"},
                                   {51, "res/UIEditor/Ostrel/gongnnegyugao/douhun.png"},
                                   {70, "res/UIEditor/Ostrel/gongnnegyugao/jingmai.png"},
                                   {suit, "res/UIEditor/Zhujiemian/taozhuang.png"},
                                   {weaponSoul, "res/UIEditor/Ostrel/gongnnegyugao/binghun.png"},
                                   {dragonSoul, "res/UIEditor/Ostrel/gongnnegyugao/longhun.png"}};

bool isOpen(const System& system) { return FunctionOpen.GetbOpenByFunctionId(system.function); }

std::string percentOrNumber(int type, std::int64_t value) {
  return needShowPercent(type) ? exactPercent(value) : FormatAttrVal(type, value);
}

// Its stage, its fight power, and all that it gives.
std::string tellOf(int function) {
  const auto& growing = everyGrowing();
  const auto feature =
      std::ranges::find(growing, function, [](const Growing* known) { return known->rules.function; });
  const Attributes gives = feature == growing.end() ? Attributes() : (*feature)->total();
  if (gives.empty())
    return markup(24, COLOR_RICH::Yellow,
                  function == suit         ? "穿戴神装可获得属性"
                  : function == weaponSoul ? "穿戴对应装备可获得属性"
                                           : "升阶后可获得属性");
  const std::string title = function == suit         ? "神装属性"
                            : function == weaponSoul ? "兵魂属性"
                            : function == dragonSoul ? "龙魂属性"
                                                     : (*feature)->name();
  std::string text =
      markup(24, COLOR_RICH::BGold, title) +
      markup(24, COLOR_RICH::Yellow, "\n战斗力 ：" + std::to_string(calculateAttackByAttrs(gives)));
  for (const auto& [type, value] : gives)
    if (type != ATAT_DAMAGEUPMONSTER && type != ATAT_PVE_DAMAGEDOWN)
      text += markup(22, COLOR_RICH::White,
                     "\n" + std::string(AffixexToAttrTypeStr[type]) + " ：" + percentOrNumber(type, value));
  return text;
}

class SystemButton : public Row<System> {
 public:
  SystemButton() : Row("战力构成") {
    onTap("system", [this] { showTip(&root(), tellOf(entry().function), 333); });
  }
  void draw(const System& system) override { picture("system", system.picture); }
};

}  // namespace

PowerStrip::PowerStrip(const Widgets& panel) : panel(panel) {
  std::vector<System> open;
  std::ranges::copy_if(systemsShown, std::back_inserter(open), isOpen);
  panel.list("power systems").show<SystemButton>(std::move(open), {.gap = 4});
}

bool PowerStrip::hasAny() {
  return std::ranges::any_of(
      systemsShown, [](const System& system) { return system.function != dragonSoul && isOpen(system); });
}

void PowerStrip::slide(bool out) {
  const NodeRef clip = panel.widget("power strip"), sheet = clip->children().front();
  const float width = clip->size().width, height = sheet->position().y;
  constexpr float seconds = 0.6f;
  sheet->stopActions();
  clip->setVisible(true);
  sheet->setPosition(out ? -width : 0, height);
  sheet->run(sequence({moveTo(seconds, {out ? 0 : -width, height}).ease(Ease::exponentialOut),
                       call([clip, out] { clip->setVisible(out); })}));
}
