#include "engine/flow.h"

#include <algorithm>

namespace {

Size outer(const Node& node) {
  return {node.size().width * std::abs(node.scale().x), node.size().height * std::abs(node.scale().y)};
}

// Puts a node's lower left corner somewhere, wherever its anchor is.
void putCorner(Node& node, float x, float y) {
  const Size size = outer(node);
  node.setPosition(std::round(x) + node.anchor().x * size.width, std::round(y) + node.anchor().y * size.height);
}

float offset(Flow::Place place, float room) {
  return place == Flow::Place::start ? 0 : place == Flow::Place::end ? room : room / 2;
}

}  // namespace

void Flow::arrange() {
  std::vector<Node*> shown;
  for (const Held<Node>& child : children())
    if (child->visible()) shown.push_back(child.get());
  if (columns > 0) return arrangeGrid(shown);

  const bool row = direction == Direction::row;
  float length = 0, breadth = 0;
  for (const Node* node : shown) {
    const Size size = outer(*node);
    length += row ? size.width : size.height;
    breadth = std::max(breadth, row ? size.height : size.width);
  }
  const float gaps = gap * std::max<float>(0, shown.size() - 1.f);
  Size own = size();
  if (fitsWidth) own.width = row ? length + gaps : breadth;
  if (fitsHeight) own.height = row ? breadth : length + gaps;
  setSize(own);

  const float room = (row ? own.width : own.height) - length - gaps;
  const bool spread = along == Place::spread && shown.size() > 1;
  const float between = spread ? gap + room / (shown.size() - 1.f) : gap;
  float at = spread ? 0 : offset(along, room);
  for (Node* node : shown) {
    const Size size = outer(*node);
    if (row) {
      putCorner(*node, at, own.height - size.height - offset(across, own.height - size.height));
      at += size.width + between;
    } else {
      putCorner(*node, offset(across, own.width - size.width), own.height - at - size.height);
      at += size.height + between;
    }
  }
}

void Flow::arrangeGrid(const std::vector<Node*>& shown) {
  Size cell;
  for (const Node* node : shown) {
    cell.width = std::max(cell.width, outer(*node).width);
    cell.height = std::max(cell.height, outer(*node).height);
  }
  const int count = static_cast<int>(shown.size()), lines = (count + columns - 1) / columns;
  const Size content{columns * (cell.width + gap) - gap, lines * (cell.height + gap) - gap};
  setSize({fitsWidth ? content.width : size().width, fitsHeight ? content.height : size().height});
  const float left = offset(across, size().width - content.width);
  const float top = size().height - offset(along, size().height - content.height);
  for (int i = 0; i < count; ++i) {
    const Size size = outer(*shown[i]);
    putCorner(*shown[i], left + (i % columns) * (cell.width + gap) + (cell.width - size.width) / 2,
              top - (i / columns) * (cell.height + gap) - (cell.height + size.height) / 2);
  }
}

Held<Node> Flow::clone() const {
  Held<Flow> copy = make<Flow>();
  copyTo(*copy);
  copy->direction = direction;
  copy->along = along;
  copy->across = across;
  copy->gap = gap;
  copy->columns = columns;
  copy->fitsWidth = fitsWidth;
  copy->fitsHeight = fitsHeight;
  return copy;
}
