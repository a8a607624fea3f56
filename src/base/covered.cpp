/*
 * Finds out what hides an area by walking the trees of the UI layer and comparing rectangles in
 * screen coordinates. The layer's direct children are the windows, ordered from the lowest to the
 * highest; isBelow() tells which of them contains a page, and its place in that order separates
 * the windows beneath from those above.
 */
#include "base/covered.h"

#include <algorithm>
#include <cmath>

#include "base/screen_stack.h"
#include "engine/image.h"
#include "engine/label.h"

namespace {

Rect placeOf(const Node& node) {
  const Rect own = node.reach();
  // Sorting the two opposite corners keeps width and height positive even if the conversion swaps
  // them.
  const Vec2 a = node.screenPoint({own.x, own.y}), b = node.screenPoint({own.right(), own.top()});
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

bool reaches(const Node& node, const Rect& place) {
  const Rect own = placeOf(node);
  // Edges that merely touch don't count: 0 to 100 and 100 to 200 don't overlap.
  return own.x < place.right() && own.right() > place.x && own.y < place.top() && own.top() > place.y;
}

// Whether the node's subtree hides part of the area. Containers without a picture hide nothing.
bool covers(const Node& node, const Rect& place) {
  // Ends the walk here, so visible children of a hidden node hide nothing.
  if (!node.visible()) return false;
  const bool isSeen = node.touchable() || dynamic_cast<const Image*>(&node) || dynamic_cast<const Label*>(&node);
  return (isSeen && reaches(node, place)) ||
         std::ranges::any_of(node.children(), [&](const Held<Node>& child) { return covers(*child, place); });
}

}  // namespace

bool isCovered(const Rect& place) { return covers(G_UILayer(), place); }
bool isCovered(const Node& node) { return isCovered(placeOf(node)); }
bool isCoveredUnder(const Node& page, const Rect& place) {
  for (const Held<Node>& window : G_UILayer().children()) {
    if (page.isBelow(*window)) return false;
    if (window->z() >= 0 && covers(*window, place)) return true;
  }
  return false;
}
std::vector<NodeRef> windowsOver(const Node& page) {
  const auto& windows = G_UILayer().children();
  const auto own = std::ranges::find_if(windows, [&](const Held<Node>& window) { return page.isBelow(*window); });
  std::vector<NodeRef> over;
  if (own == windows.end()) return over;
  // Windows with a higher z than the page's own, such as floating messages, are left out.
  for (auto higher = own + 1; higher != windows.end(); ++higher)
    if ((*higher)->z() <= (*own)->z()) over.emplace_back(*higher);
  return over;
}
bool isInSight(const Node& page) {
  return page.onScreen() && std::ranges::none_of(windowsOver(page), [](const NodeRef& window) { return window->visible(); });
}

// The area spans x from 600 to 850 and y from 300 to 500; a page that keeps clear of it leaves the
// world in view.
bool coversWorld(const Node& page) { return covers(page, {600, 300, 250, 200}); }
bool isWorldCovered() { return coversWorld(G_UILayer()); }
