// A red dot is a promise: whoever follows it finds something to do.
#pragma once
#include <functional>
#include <set>

#include "by_eye.h"
#include "screens/kit/item_icon.h"
#include "state/travel.h"
#include "tour.h"

class Promises : public Tour {
 protected:
  // To an order, or into the world. `comes` opens the page, also after a button that has left it; what leads away from the
  // page may be left out.
  static bool leadsOn(const std::function<void()>& comes, const std::function<bool(const NodeRef&)>& leadsAway = nullptr) {
    constexpr int enough = 90;  // taps
    const int before = Server::orders();
    std::set<std::string> tried;
    for (int taps = 0; taps < enough && Server::orders() == before && !roadAhead(); ++taps) {
      if (std::ranges::all_of(screens(), [](const SlotBase* screen) { return !*screen || isOfHud(*screen); })) {
        comes();
        pass(0.5f);
      }
      std::vector<NodeRef> buttons;
      collect(G_UILayer(), buttons);
      if (leadsAway) std::erase_if(buttons, leadsAway);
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

 private:
  // Dots first, those on tabs behind what their pages hold; and what leads elsewhere last.
  static int order(const NodeRef& button) {
    const std::string words = wordsOn(*button);
    const bool isTab = button->name.starts_with("tab") || button->parent()->name.starts_with("tab");
    const bool sells = words.find("充") != words.npos || words.find("￥") != words.npos;
    const auto isItsDot = [&](const Held<Node>& other) { return other->visible() && other->name == button->name + " dot"; };
    const bool isLit = hasDot(*button) || std::ranges::any_of(button->parent()->children(), isItsDot);
    int depth = 0;
    for (const Node* above = button.get(); above; above = above->parent()) ++depth;
    return (sells ? 500 : 0) + (isLit ? 0 : 100) + (isTab ? 60 : 0) - depth;
  }
};
