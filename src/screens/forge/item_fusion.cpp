// Fuses items by recipes, once or ten times at once.
#include <algorithm>

#include "base/screen.h"
#include "engine/action.h"
#include "screens/forge.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/tabs.h"
#include "state/amounts.h"
#include "state/item_fusion.h"
#include "state/items.h"

namespace {

// Used both for the request and for the check of the materials, so that the button promises what
// is sent.
constexpr int batch = 10;
// Alternating left and right.
constexpr CostLine sides[] = {{"icon1", "cost1"}, {"icon3", "cost3"}, {"icon2", "cost2"}, {"icon4", "cost4"}};
constexpr CostLine mainLine{"main icon", "main"};  // for the last material

// The chosen tab gives the recipe, and update() draws its materials. The last material goes to the
// middle and the others to the sides.
class Melting_ItemFuse : public Page {
 public:
  Melting_ItemFuse() : Page("道具融合") {
    onTap("close", [this] { close(); });
    onTap("once", [this] {
      const std::vector<Cost> costs = fusionMaterials(option());
      // Finds the first material that is short and shows where to get it, without sending
      // anything.
      const auto lacking = std::ranges::find_if_not(costs, [](const Cost& cost) { return covered(cost); });
      if (lacking != costs.end()) return openGainOf(lacking->item);
      send_msg_pbRongluItemRonghe(option(), 1);
    });
    // Nothing is checked here, as update() greys this button unless the materials for the whole
    // batch are there.
    onTap("ten times", [this] { send_msg_pbRongluItemRonghe(option(), batch); });
    listen(itemsChanged, [this] { update(); });
    listen(itemsFused, [this](int fused) {
      // The player may have turned to another recipe before the answer. Then only the counts are
      // redrawn.
      if (fused == option()) celebrateGrowth(widget("result"), 45121);
      update();
    });
    widget("ready")->run(repeated(sequence({fadeTo(1, 80), fadeTo(1, 255)}), forEver));
    update();
  }

  void update() override {
    std::vector<Cost> costs = fusionMaterials(option());
    // Without materials there is no last one, and back() and pop_back() below must not be called
    // on an empty vector.
    if (costs.empty()) return grey("ten times");
    // Each cost is taken by value, so multiplying it leaves `costs` at the needs of a single
    // fusion. A need of 3 is checked as 30.
    grey("ten times", !std::ranges::all_of(costs, [](Cost cost) {
           cost.needed = inAll(cost.needed, batch);
           return covered(cost);
         }));
    // Has to come before pop_back(), because the function takes off the main material itself.
    const bool ready = isNearlyReady(costs);
    const Cost last = costs.back();
    costs.pop_back();
    showCost(*this, mainLine, last);
    showIf(ready, "ready");
    for (const Tag arrow : {Tag("from the left"), Tag("from the right")}) showGlow(widget(arrow), ready ? 45129 : 0);
    showGlow(widget("result"), ready ? 45128 : 0);
    // A recipe with three materials has two left here: the first goes to the left, the second to
    // the right, and the other two places are hidden.
    for (std::size_t i = 0; i < std::size(sides); ++i) {
      show({sides[i].icon, sides[i].text}, i < costs.size());
      if (i < costs.size()) showCost(*this, sides[i], costs[i]);
    }
    showIf(!costs.empty(), "from the left");
    showIf(costs.size() > 1, "from the right");
    const Cost made = fusionResult(option());
    iconIn(widget("result")).setItemData(made.item, static_cast<double>(made.needed));
  }

 private:
  // Recipes count from 1, tabs from 0.
  int option() const { return tabs.chosen() + 1; }

  // Whether the hero has everything except the main material, which counts only if a recipe takes nothing else.
  static bool isNearlyReady(std::vector<Cost> costs) {
    if (costs.size() > 1) costs.pop_back();
    return !costs.empty() && covered(costs);
  }
  // Returns the first such recipe, or the first one of all.
  static int firstTab() {
    for (int option = 1; option <= std::ssize(fusionNames()); ++option)
      if (isNearlyReady(fusionMaterials(option))) return option - 1;
    return 0;
  }

  // Built before the constructor's body runs, whose update() already asks for the chosen tab.
  Tabs tabs{*this, Tag("options"), fusionNames(), [this](int) { update(); }, firstTab()};
};

Slot<Melting_ItemFuse> page;

}  // namespace

NodeRef UI_Melting_ItemFuse() { return page.open(); }
