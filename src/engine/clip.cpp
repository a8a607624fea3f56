/*
 * Limits drawing and touches to the node's rectangle, or to a shape once through() has set one.
 * The shape hangs in a Stencil among the children, which ordinary drawing passes over;
 * ClipNode::drawTree() draws it as a mask before the children. clipsTouch() asks the same shape,
 * so that touches match the picture.
 */
#include "engine/clip.h"

#include <algorithm>

#include "engine/painter.h"

namespace {

// Holds the shape as a child of the clip, so that the clip learns of its changes. It is drawn only as a mask, not with the
// others.
struct Stencil : Node {
  void drawTree(Painter&) const override {}
  Held<Node> clone() const override {
    Held<Stencil> copy = make<Stencil>();
    copyTo(*copy);
    return copy;
  }
};

struct Disc : Node {
  void draw(Painter& painter) const override { painter.dot(centre(), std::min(size().width, size().height) / 2, {}); }
  Held<Node> clone() const override {
    Held<Disc> copy = make<Disc>();
    copyTo(*copy);
    return copy;
  }
};

}  // namespace

void ClipNode::round() {
  Held<Node> disc = make<Disc>();
  disc->setSize(size());
  disc->setPosition(centre());
  through(std::move(disc));
}

void ClipNode::through(Held<Node> shape) {
  if (stencil) stencil->remove();
  stencil = &addNew<Stencil>();
  stencil->add(std::move(shape));
}

bool ClipNode::clipsTouch(Vec2 screen) const { return stencil ? !stencil->children().front()->covers(screen) : !covers(screen); }

void ClipNode::drawTree(Painter& painter) const {
  const Painter::Saved before(painter);
  if (stencil && visible()) {
    painter.mask([&] {
      painter.enter(*this);
      stencil->Node::drawTree(painter);
    });
  } else {
    // The rectangle is given in the parent's coordinates. In a mirrored node the corners change
    // sides: x of 50 and -50 still give a left edge of -50 and a width of 100.
    const Transform own = toParent();
    const Vec2 a = own({0, 0}), b = own({size().width, size().height});
    painter.clip({std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)});
  }
  Node::drawTree(painter);
}

Held<Node> ClipNode::clone() const {
  Held<ClipNode> copy = make<ClipNode>();
  copyTo(*copy);
  return copy;
}

void ClipNode::copyTo(ClipNode& copy) const {
  // Children that the copy already has would shift the places by which twin() finds the stencil's
  // clone.
  copy.removeChildren();
  Node::copyTo(copy);
  if (stencil) copy.stencil = twin(stencil, copy);
}

Node* ClipNode::twin(const Node* child, const ClipNode& copy) const {
  const auto found =
      std::find_if(children().begin(), children().end(), [child](const Held<Node>& other) { return other.get() == child; });
  return copy.children()[found - children().begin()].get();
}
