// Calculates where widgets are on the screen.
#pragma once
#include <algorithm>
#include <cmath>

#include "engine/clip.h"
#include "engine/node.h"

inline Rect common(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(std::min(a.right(), b.right()) - x, 0.f), std::max(std::min(a.top(), b.top()) - y, 0.f)};
}

inline Rect placeOf(const Node& node, const Rect& own) {
  const Vec2 a = node.screenPoint({own.x, own.y}), b = node.screenPoint({own.right(), own.top()});
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}
inline Rect placeOf(const Node& node) { return placeOf(node, {0, 0, node.size().width, node.size().height}); }

// Returns the part of `frame` in which the children of a node are visible: lists and similar nodes only show what is inside them.
inline Rect frameBelow(const Node& node, const Rect& frame) {
  return dynamic_cast<const ClipNode*>(&node) ? common(frame, placeOf(node)) : frame;
}
