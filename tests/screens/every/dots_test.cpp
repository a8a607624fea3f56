// A red dot is a promise: behind each one in the HUD there is something to do.
#include <set>

#include "by_eye.h"
#include "screens/hud/top_icons.h"
#include "screens/kit/item_icon.h"
#include "state/travel.h"
#include "tour.h"

namespace {

class Dots : public Tour {
 protected:
  static bool isLit(const TopIcon& icon) {
    const NodeRef node = icon.dot ? G_HudLayer().find(icon.tag) : NodeRef();
    const NodeRef dot = node && node->visible() ? node->find(icon.dot) : NodeRef();
    return dot && dot->visible();
  }
  static bool hasDot(const Node& node) {
    return node.visible() && ((dynamic_cast<const Image*>(&node) && node.name.ends_with("dot")) ||
                              std::ranges::any_of(node.children(), [](const Held<Node>& child) { return hasDot(*child); }));
  }
  // Dots first, those on tabs behind what their pages hold; and what leads elsewhere last.
  static int order(const NodeRef& button) {
    const std::string words = wordsOn(*button);
    const bool sells = words.find("充") != words.npos || words.find("￥") != words.npos;
    const bool isTab = button->name.starts_with("tab") || button->parent()->name.starts_with("tab");
    int depth = 0;
    for (const Node* above = button.get(); above; above = above->parent()) ++depth;
    return (sells ? 500 : 0) + (hasDot(*button) ? 0 : 100) + (isTab ? 60 : 0) - depth;
  }
  // To an order, or into the world.
  static bool leadsOn(const TopIcon& icon) {
    constexpr int enough = 90;  // taps
    const int before = Server::orders();
    std::set<std::string> tried;
    for (int taps = 0; taps < enough && Server::orders() == before && !roadAhead(); ++taps) {
      if (std::ranges::all_of(screens(), [](const SlotBase* screen) { return !*screen || isOfHud(*screen); })) {
        tapped(icon);
        pass(0.5f);
      }
      std::vector<NodeRef> buttons;
      collect(G_UILayer(), buttons);
      std::ranges::stable_sort(buttons, {}, order);
      const auto next = std::ranges::find_if(buttons, [&tried](const NodeRef& button) {
        const bool leadsBack = button->name.ends_with("close") || button->name == "no" || dynamic_cast<CItemIcon*>(button.get());
        const auto height = std::to_string(std::lround(button->screenPoint({}).y));
        return !leadsBack && tried.insert(button->name + wordsOn(*button) + height).second;
      });
      if (next != buttons.end()) (*next)->tap();
      else if (!readsOn(G_UILayer())) break;
      pass(0.2f);
    }
    return Server::orders() > before || roadAhead();
  }
};

TEST_F(Dots, OfTheHudLeadToSomethingToDo) {
  enterPracticeWorld();
  pass(4);
  int lit = 0;
  for (const TopIcon& icon : topIcons()) {
    backIntoTheGame();
    if (!isLit(icon)) continue;
    ++lit;
    EXPECT_TRUE(leadsOn(icon)) << icon.name;
  }
  EXPECT_GT(lit, 20);
  problems.clear();
}

}  // namespace
