// For tests of red dots: a player who follows one has to find something to do.
#pragma once
#include <functional>
#include <set>

#include "by_eye.h"
#include "screens/kit/item_icon.h"
#include "state/travel.h"
#include "tour.h"

class Promises : public Tour {
 protected:
  // Taps buttons until one leads to a request that costs or brings something, or sends the hero somewhere. Returns whether that
  // has happened. `comes` opens the page, also again after a button has closed it. Buttons for which `leadsAway` is true are left
  // out.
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
      if (next != buttons.end()) {
        (*next)->tap();
        soon(1, [&next] { return !*next || (*next)->touchable(); });  // a wheel turns a while before it asks
      } else if (!readsOn(G_UILayer())) {
        break;
      }
      pass(0.2f);
    }
    return Server::orders() > before || roadAhead();
  }

 private:
  // Returns the place of a button in the order of taps: first those with a dot, then others, then those that lead to purchases.
  // Tabs come after the content of their pages.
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
