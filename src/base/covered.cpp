#include "base/covered.h"

#include <algorithm>

#include "base/screen_stack.h"
#include "engine/image.h"
#include "engine/label.h"

namespace {

bool reaches(const Node& node, const Rect& place) {
  const Vec2 a = node.screenPoint({0, 0}), b = node.screenPoint({node.size().width, node.size().height});
  return std::min(a.x, b.x) < place.right() && std::max(a.x, b.x) > place.x && std::min(a.y, b.y) < place.top() &&
         std::max(a.y, b.y) > place.y;
}

// Containers alone hide nothing.
bool covers(const Node& node, const Rect& place) {
  if (!node.visible()) return false;
  const bool isSeen = node.touchable() || dynamic_cast<const Image*>(&node) || dynamic_cast<const Label*>(&node);
  return (isSeen && reaches(node, place)) ||
         std::ranges::any_of(node.children(), [&](const Held<Node>& child) { return covers(*child, place); });
}

}  // namespace

bool isCovered(const Rect& place) { return covers(G_UILayer(), place); }
bool isWorldCovered() { return isCovered({600, 300, 250, 200}); }
