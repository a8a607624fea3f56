// A tap means what the player sees: it is taken by the uppermost visible widget. If a thumb misses a button of a panel, it
// neither reaches a button below the panel nor sends the hero away.
#include <ranges>
#include <set>

#include "engine/animated.h"
#include "engine/takers.h"
#include "tour.h"

namespace {

constexpr int shares = 8;    // parts that run in parallel
constexpr float pitch = 32;  // distance between the points that are tested

const Node& windowOf(const Node& node) {
  const Node* window = &node;
  while (window->parent() && window->parent()->parent() != &stage()) window = window->parent();
  return *window;
}

std::string nameOf(const Node& node) {
  if (node.isBelow(G_MapLayer())) return "the world";
  const Node* named = &node;
  while (named->name.empty() && named->tag == -1 && named->parent()) named = named->parent();
  const std::string own = named->name.empty() ? std::to_string(named->tag) : named->name;
  return own + " on " + windowOf(node).name;
}

class CoveredTaps : public Tour, public testing::WithParamInterface<int> {
 protected:
  static bool isWhole(const Node& node) { return node.size().width >= designSize.width; }

  void findButtons() {
    buttons.clear();
    collect(stage(), buttons);
    std::erase_if(buttons, [](const NodeRef& button) { return isWhole(*button); });
  }

  // Only pictures with buttons are panels. Banners, figures and lights float over the world, and let taps through.
  bool isPanel(const Node& picture) const {
    return !isWhole(picture) && std::ranges::any_of(buttons, [&](const NodeRef& button) {
      return &windowOf(*button) == &windowOf(picture) && !picture.isBelow(*button) &&
             liesOn(picture, button->screenPoint(button->centre()));
    });
  }
  static bool liesOn(const Node& picture, Vec2 point) {
    constexpr float fading = 24;  // the ends of the picture fade out
    return picture.covers(point) && picture.covers(point + Vec2{fading, 0}) && picture.covers(point - Vec2{fading, 0});
  }

  // Returns whether `taker` is drawn above `node`. If not, `cover` is the widget that may hide it.
  bool reaches(const Node& node, const Node& taker, Vec2 point, const Node*& cover) const {
    if (&node == &taker) return true;
    constexpr int seeThrough = 128;
    const bool isLight = dynamic_cast<const Animated*>(&node);
    if (!node.visible() || node.opacity() < seeThrough || isLight || node.clipsTouch(point)) return taker.isBelow(node);
    for (const Held<Node>& child : std::views::reverse(node.children()))
      if (reaches(*child, taker, point, cover)) return true;
    const bool isPicture = dynamic_cast<const Image*>(&node) || dynamic_cast<const Fill*>(&node);
    if (cover || !isPicture || node.tint().a < seeThrough || node.isBelow(taker) || taker.isBelow(node)) return false;
    const bool isHidden = taker.hasHandler() && !isWhole(taker) && !taker.isBelow(G_MapLayer());
    if (liesOn(node, point) && (isHidden || isPanel(node))) cover = &node;
    return false;
  }

  // Within a window, the layout decides which widget takes a tap. A tap that is let through may only reach widgets that are
  // visible at that point.
  std::string faults() {
    findButtons();
    std::set<std::string> found;
    std::string report;
    for (float y = pitch / 2; y < designSize.height; y += pitch)
      for (float x = pitch / 2; x < designSize.width; x += pitch) {
        const std::vector<NodeRef> takers = takersAt({x, y});
        for (const NodeRef& taker : takers) {
          const Node* cover = nullptr;
          for (const Node* layer : {&G_UILayer(), &G_HudLayer()})
            if (reaches(*layer, *taker, {x, y}, cover)) break;
          if (!cover || (taker == takers.front() && &windowOf(*taker) == &windowOf(*cover))) continue;
          const std::string fault = nameOf(*taker) + " takes taps on " + nameOf(*cover);
          if (found.insert(fault).second)
            report += fault + ", as at " + std::to_string(int(x)) + "," + std::to_string(int(y)) + "\n";
        }
      }
    return report;
  }

  std::vector<NodeRef> buttons;
};

TEST_P(CoveredTaps, AreTakenByWhatIsSeen) {
  const auto& all = screens();
  for (std::size_t number = GetParam(); number < all.size(); number += shares) {
    SlotBase* screen = all[number];
    SCOPED_TRACE(screen->name());
    backIntoTheGame();
    PushUI(screen->openSample());
    pass(0.5f);
    EXPECT_EQ(faults(), "");
    problems.clear();
  }
}
INSTANTIATE_TEST_SUITE_P(Share, CoveredTaps, testing::Range(0, shares));

}  // namespace
