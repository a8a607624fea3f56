/*
 * Measures the visible children, takes the flow's own size from them where it fits its content,
 * and only then places them, since the room left over depends on that size. A grid does the same
 * with equal cells. Lines and columns fill from the top down although y points upwards.
 */
#include "engine/flow.h"

#include <algorithm>

namespace {

// Here `spread` counts as the middle, which serves a single child, a grid and the direction across
// the flow.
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
    const Size size = node->outerSize();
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
  // Three children 100 wide in a fixed width of 500 with a gap of 16 leave a room of 168. So 16 +
  // 84 = 100 lies between them, and they start at 0, 200 and 400.
  const float between = spread ? gap + room / (shown.size() - 1.f) : gap;
  float at = spread ? 0 : offset(along, room);
  for (Node* node : shown) {
    const Size size = node->outerSize();
    if (row) {
      node->setCorner(at, own.height - size.height - offset(across, own.height - size.height));
      at += size.width + between;
    } else {
      node->setCorner(offset(across, own.width - size.width), own.height - at - size.height);
      at += size.height + between;
    }
  }
}

void Flow::arrangeGrid(const std::vector<Node*>& shown) {
  Size cell;
  for (const Node* node : shown) {
    cell.width = std::max(cell.width, node->outerSize().width);
    cell.height = std::max(cell.height, node->outerSize().height);
  }
  // Rounds up: 7 children in 3 columns need (7 + 2) / 3 = 3 lines.
  const int count = static_cast<int>(shown.size()), lines = (count + columns - 1) / columns;
  const Size content{columns * (cell.width + gap) - gap, lines * (cell.height + gap) - gap};
  setSize({fitsWidth ? content.width : size().width, fitsHeight ? content.height : size().height});
  const float left = offset(across, size().width - content.width);
  const float top = size().height - offset(along, size().height - content.height);
  for (int i = 0; i < count; ++i) {
    const Size size = shown[i]->outerSize();
    // Centres the child in its cell: in a cell 50 high, a child 30 high has its lower edge 40
    // below the cell's top.
    shown[i]->setCorner(left + (i % columns) * (cell.width + gap) + (cell.width - size.width) / 2,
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
