// Rolls random attributes for the positions of equipment. The player decides whether to keep them.
#include "state/washing.h"

#include <algorithm>

#include "base/colours.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/kit/growth.h"
#include "screens/kit/places.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

constexpr int positions = EQUIP_POS_SHOES + 1;
// The page has two lines for costs. update() fills as many as washingCosts() returns and hides the
// others.
constexpr CostLine costLines[] = {{"cost0", "cost text0"}, {"cost1", "cost text1"}};

class equipWash : public Page {
 public:
  equipWash() : Page("装备洗练") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    // The costs are calculated anew at the tap. Nothing is rolled unless openGainOfShort() returns
    // 0 for them.
    onTap("wash", [this] {
      if (openGainOfShort(washingCosts()) == 0) wash(position);
    });
    onTap("keep", [this] { keepWashed(position); });
    // The taps on "wash" and "keep" don't redraw the page. A new roll or a kept one appears when
    // washingTold arrives.
    listen(washingTold, [this] { update(); });
    for (Event<>* purse : {&itemsChanged, &heroChanged}) listen(*purse, [this] { update(); });
    places.choose(position);
    update();
  }

  void update() override {
    // The number at a place is calculated from the attributes it has now. Rolled ones don't count
    // there until they are kept.
    for (int i = 0; i < positions; ++i)
      places.draw(i, {.item = EquipInfo.getWearedEquipByPos(i),
                      .name = std::string(EquipPosString[i]),
                      .level = markup(20, COLOR_RICH::Orange, std::to_string(calculateAttackByAttrs((*washed)[i].now)))});
    const Washed& chosen = (*washed)[position];
    write("present", linesOf(chosen.now));
    write("offered", linesOf(chosen.rolled));
    showIf(chosen.rolled.empty(), "nothing offered");
    grey("keep", chosen.rolled.empty());
    const std::vector<Cost> costs = washingCosts();
    // The index is checked again before costs[i], as there may be fewer costs than lines.
    for (std::size_t i = 0; i < std::size(costLines); ++i) {
      show({costLines[i].icon, costLines[i].text}, i < costs.size());
      if (i < costs.size()) showCost(*this, costLines[i], costs[i]);
    }
  }

 private:
  static std::string linesOf(const Attributes& attributes) {
    std::string lines;
    for (const auto& [type, value] : attributes)
      lines += markup(24, COLOR_RICH::PaleGold, AffixexToAttrTypeStr[type]) +
               markup(24, COLOR_RICH::Green, "  +" + FormatAttrVal(type, value) + "\n\n");
    return lines;
  }

  int position = 0;
  // A tap stores the place before update(), which reads `position` for both lists of attributes
  // and for the "keep" button.
  Places places{*this, "positions", positions, [this](int place) {
                  position = place;
                  update();
                  return true;
                }};
};

Slot<equipWash> page;
const FunctionOpener opener{features::washing, [] { return page.open(); }};
// There is a dot while rolled attributes wait for this decision.
const RedDot dot{"g_EquipWashStatus", [] {
                   // Looks at all positions, not just the chosen one, so a roll left at another
                   // place still causes the dot.
                   return std::ranges::any_of(*washed, [](const auto& position) { return !position.second.rolled.empty(); });
                 }};

}  // namespace
