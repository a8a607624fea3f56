/*
 * Keeps a tree of nodes with their places, looks and touch handlers, and draws it. A change marks
 * the node and its ancestors as stale, which tells a Layer that it must record its drawing again
 * instead of repeating the kept one. Changes of size, visibility or children also reach
 * contentChanged() of the node around them. Containers that call arrangeSoon() wait in a shared
 * list until arrangeContainers() runs, which position() and toScreen() make sure of before they
 * answer.
 */
#include "engine/node.h"

#include <algorithm>

#include "engine/atlas.h"
#include "engine/change.h"
#include "engine/painter.h"
#include "engine/pale.h"
#include "engine/stage.h"

Node::~Node() {
  // Others may hold a child for longer than its parent lives.
  for (const Held<Node>& child : below) child->above = nullptr;
  if (!life) return;
  life->node = nullptr;
  // While handles remain, the cell stays behind with an empty pointer, which shows them that the
  // node is gone.
  if (life->handles == 0) delete life;
}

Life* Node::lifeCell() {
  if (!life) life = new Life{this, 0};
  return life;
}

// --- The tree

void addToNowhere(const Held<Node>& node, const Held<Node>& inPlaceOf) {
  // Deliberately kept until the process ends, so it isn't destroyed while other static objects go.
  static Node& nowhere = *new Node;
  if (inPlaceOf) {
    inPlaceOf->remove();
    keepForNow(std::make_shared<Held<Node>>(inPlaceOf));  // a function may be about to use one of its children
  }
  nowhere.add(node);
}

// Keeps the children sorted by z, which drawTree() relies on. A child goes behind those of equal z
// in the list and is thus drawn over them.
void Node::insert(Held<Node> child) {
  const auto place = std::upper_bound(below.begin(), below.end(), child->zOrder,
                                      [](int z, const Held<Node>& other) { return z < other->zOrder; });
  below.insert(place, std::move(child));
}

void Node::attach(Held<Node> child, int z) {
  // The parameter holds the child, so it survives leaving its old parent. Its actions stop, too.
  if (child->above) child->remove();
  child->above = this;
  // Must be set before insert(), which finds the place by it.
  child->zOrder = z;
  insert(std::move(child));
  contentChanged();
  changed();
}

void Node::remove() {
  stopActions();
  if (!above) return;
  Node* const parent = std::exchange(above, nullptr);
  const auto place =
      std::find_if(parent->below.begin(), parent->below.end(), [this](const Held<Node>& child) { return child.get() == this; });
  const Held<Node> kept = std::move(*place);  // keeps this node alive until the function returns
  parent->below.erase(place);
  parent->contentChanged();
  parent->changed();
}

void Node::removeChildren() {
  for (const Held<Node>& child : below) {
    child->stopActions();
    child->above = nullptr;
  }
  // The list is already empty when the old children are destroyed, so nothing that runs then finds
  // them here.
  std::exchange(below, {});
  contentChanged();
  changed();
}

void Node::setZ(int z) {
  if (z == zOrder) return;
  zOrder = z;
  if (!above) return;
  std::vector<Held<Node>>& siblings = above->below;
  const auto place =
      std::find_if(siblings.begin(), siblings.end(), [this](const Held<Node>& child) { return child.get() == this; });
  Held<Node> self = std::move(*place);
  // The node leaves the list before it is inserted again, since the search needs sorted siblings.
  // Among those of its new z it comes last.
  siblings.erase(place);
  above->insert(std::move(self));
  above->contentChanged();
  above->changed();
}

NodeRef Node::child(Tag wanted) const {
  for (const Held<Node>& child : below)
    if (child->tag == wanted || child->word == wanted) return child;
  return {};
}

NodeRef Node::childNamed(std::string_view wanted) const {
  for (const Held<Node>& child : below)
    if (child->name == wanted) return child;
  return {};
}

// Looks outside the rows of lists first, and into them only if nothing is found there.
NodeRef Node::find(Tag wanted) {
  Node* const found = search(wanted, false);
  return found ? found : search(wanted, true);
}

Node* Node::search(int wanted, bool inRows) {
  if (tag == wanted || word == wanted) return this;
  for (const Held<Node>& child : below)
    if (inRows || !child->isRow)
      if (Node* const found = child->search(wanted, inRows)) return found;
  return nullptr;
}

// A node counts as below itself.
bool Node::isBelow(const Node& ancestor) const {
  const Node* node = this;
  while (node && node != &ancestor) node = node->above;
  return node;
}

// --- Place

Vec2 Node::position() const {
  // A container that still waits to be arranged may be about to move this node.
  arrangeContainers();
  return place;
}

// Doesn't call contentChanged() of the parent, so a container can place its children in arrange()
// without asking for another round.
void Node::setPosition(Vec2 position) {
  if (position == place) return;
  place = position;
  changed();
}

void Node::setSize(Size size) {
  if (size == extent) return;
  extent = size;
  sizeChanged();
  roomChanged();
  changed();
}

void Node::setAnchor(Vec2 anchor) {
  if (anchor == pivot) return;
  pivot = anchor;
  changed();
}

void Node::setAnchorInPlace(Vec2 anchor) {
  // Where the new anchor stands now, in the parent's coordinates. For an unscaled node 100 wide
  // with anchor 0 at x = 20, anchor 0.5 gives 70. The way that the node has moved with its edges
  // is taken off again, because toParent() adds it.
  const Vec2 standing = toParent()({anchor.x * extent.width, anchor.y * extent.height});
  setAnchor(anchor);
  setPosition(standing - followed());
}

void Node::setScale(float x, float y) {
  if (zoom == Vec2{x, y}) return;
  zoom = {x, y};
  changed();
}

void Node::keepTo(Edge sideways, Edge vertical) {
  across = sideways;
  upwards = vertical;
  changed();
}

void Node::coverScreen() {
  setAnchor({0, 0});
  setSize(designSize);
  keepTo(Edge::both, Edge::both);
}

// How far the node has moved with its edges.
Vec2 Node::followed() const {
  const Rect edges = safeArea();
  const auto way = [](Edge edge, float low) { return edge == Edge::low ? low : edge == Edge::high ? -low : 0; };
  return {way(across, edges.x), way(upwards, edges.y)};
}

// Only a side that is kept to both edges and has exactly the design size stretches to the visible
// area; otherwise the node's own size counts.
Rect Node::reach() const {
  if (across != Edge::both && upwards != Edge::both) return {0, 0, extent.width, extent.height};
  const bool isWide = across == Edge::both && extent.width == designSize.width;
  const bool isHigh = upwards == Edge::both && extent.height == designSize.height;
  const Rect all = visibleArea();
  return {isWide ? all.x : 0, isHigh ? all.y : 0, isWide ? all.width : extent.width, isHigh ? all.height : extent.height};
}

// A mirrored node has a negative zoom, but its size stays positive.
Size Node::outerSize() const { return {extent.width * std::abs(zoom.x), extent.height * std::abs(zoom.y)}; }

void Node::setCorner(float x, float y) {
  const Size outer = outerSize();
  // Rounds the corner, not the position: a corner at 10.4 with a width of 25 and anchor 0.5 gives
  // the position 22.5. Rotation isn't considered.
  setPosition(std::round(x) + pivot.x * outer.width, std::round(y) + pivot.y * outer.height);
}

void Node::setRotation(float degrees) {
  if (degrees == angle) return;
  angle = degrees;
  changed();
}

Transform Node::toParent() const {
  Transform t;
  if (angle != 0) {
    // From degrees to radians. The minus makes positive angles turn clockwise, as y grows upwards.
    const float turn = -angle * 0.01745329252f, sine = std::sin(turn), cosine = std::cos(turn);
    t = {cosine * zoom.x, sine * zoom.x, -sine * zoom.y, cosine * zoom.y, 0, 0};
  } else {
    t = {zoom.x, 0, 0, zoom.y, 0, 0};
  }
  // Where the anchor lands without any shift. The difference to the place is the shift that is
  // needed.
  const Vec2 pivoted = t({pivot.x * extent.width, pivot.y * extent.height});
  t.dx = place.x - pivoted.x;
  t.dy = place.y - pivoted.y;
  if (across != Edge::none || upwards != Edge::none) {
    const Vec2 way = followed();
    t.dx += way.x;
    t.dy += way.y;
  }
  // press() sets this only if there is a Handling, so touches isn't null here.
  if (pressed) {
    // Large buttons grow by a few pixels only.
    const float grown = 1 + std::min(touches->pressZoom, 12 / std::max({extent.width, extent.height, 1.f}));
    // Growing about the middle keeps it in place. A button 200 wide with a press zoom of 0.1 grows
    // by 12 / 200 = 0.06, and its middle stays at 100 * 1.06 - 100 * 0.06 = 100.
    const Vec2 middle = centre();
    t = t * Transform{grown, 0, 0, grown, middle.x * (1 - grown), middle.y * (1 - grown)};
  }
  return t;
}

Transform Node::toScreen() const {
  arrangeContainers();
  Transform t = toParent();
  for (const Node* node = above; node; node = node->above) t = node->toParent() * t;
  return t;
}

// --- Looks

void Node::setVisible(bool visible) {
  if (visible == shown) return;
  shown = visible;
  // Set directly, since changed() would stop at this node if it was stale already.
  stale = true;
  if (above) above->changed();  // changes below a hidden node weren't reported to the nodes above
  roomChanged();
}

// Climbs to the first hidden node or to the root, which must be the stage. Opacity and place don't
// count.
bool Node::onScreen() const {
  const Node* node = this;
  while (node->above && node->shown) node = node->above;
  return node->shown && node == &stage();
}

void Node::setOpacity(int opacity) {
  const auto value = static_cast<std::uint8_t>(std::clamp(opacity, 0, 255));
  if (value == shownOpacity) return;
  shownOpacity = value;
  changed();
}

void Node::setTint(Colour tint) {
  if (tint == colour) return;
  colour = tint;
  changed();
}

void Node::setLook(Look look) {
  if (look == ownLook) return;
  ownLook = look;
  changed();
}

void Node::setAdditive(bool additive) {
  if (additive == adds) return;
  adds = additive;
  changed();
}

// All ancestors of a stale node are stale, so this can stop at the first stale one.
void Node::changed() {
  for (Node* node = this; node && !node->stale; node = node->above) node->stale = true;
}

void Node::roomChanged() {
  if (above) above->contentChanged();
}

namespace {
auto& containersToArrange() {
  static auto& containers = *new std::vector<NodeRef>;
  return containers;
}
}  // namespace

void Node::arrangeSoon() {
  // Each container is in the list only once, however often it asks.
  if (std::exchange(waitsForOrder, true)) return;
  containersToArrange().emplace_back(this);
}

// A container that changes its size adds the one around it to the list.
void arrangeContainers() {
  auto& containers = containersToArrange();
  static bool atWork = false;
  // arrange() may ask for a position, which leads back here; the outer loop goes on with the work.
  if (containers.empty() || std::exchange(atWork, true)) return;
  // Goes by index, since the list may grow during the loop.
  for (std::size_t i = 0; i < containers.size(); ++i) {
    const NodeRef container = containers[i];
    // The container may have been destroyed since it asked.
    if (!container) continue;
    container->arrange();
    // Cleared only now, so that a container which changes its own content in arrange() isn't added
    // again without end.
    container->waitsForOrder = false;
  }
  containers.clear();
  atWork = false;
}

void Node::drawTree(Painter& painter) const {
  stale = false;
  if (!shown || shownOpacity == 0) return;
  const Painter::Saved before(painter);
  painter.enter(*this);
  auto child = below.begin();
  // Children with a negative z lie behind the node's own picture, the others in front of it.
  for (; child != below.end() && (*child)->zOrder < 0; ++child) (*child)->drawTree(painter);
  // A fully transparent tint hides only the node's own picture, while an opacity of 0 has ended
  // the function above, children included.
  if (colour.a > 0) {
    painter.dress(*this);
    draw(painter);
  }
  for (; child != below.end(); ++child) (*child)->drawTree(painter);
}

// --- Touch

Node::Handling& Node::handling() {
  if (!touches) touches = std::make_unique<Handling>();
  return *touches;
}

void Node::onTouch(OnTouch handler) {
  handling().handler = std::move(handler);
  // A handler makes the node touchable, so setTouchable(false) has to come afterwards.
  takesTouch = true;
}

void Node::onTap(std::function<void()> handler) {
  onTouch([handler = std::move(handler)](Node&, const Touch& touch) {
    if (touch.phase == Phase::ended) handler();
  });
}

bool Node::hasHandler() const { return touches && touches->handler; }

void Node::tap() {
  if (!hasHandler() || waits) return;
  // The handler may remove the node that was tapped.
  const Held<Node> alive(this);
  const HandlerAtWork now(*this);
  const OnTouch handler = touches->handler;  // a copy, since the handler may replace itself
  const Vec2 middle = screenPoint(centre());
  handler(*this, {Phase::ended, middle, middle, middle});
}

void Node::setTouchable(bool touchable) { takesTouch = touchable; }
void Node::setEnabled(bool enabled) { works = enabled; }
void Node::setPassing(bool passing) { passes = passing; }
void Node::setWaiting(bool waiting) {
  if (waiting == waits) return;
  waits = waiting;
  // Reported only when the waiting begins, not when it ends or is set again.
  if (waits) waitBegins(*this);
  changed();
}
void Node::setPressZoom(float growth) { handling().pressZoom = growth; }

void Node::press(bool down) {
  if (!touches) return;
  if (pressed == down || touches->pressZoom == 0) return;
  pressed = down;
  changed();
}

// Compares in the node's own coordinates, where a turned or scaled node is still an upright
// rectangle.
bool Node::covers(Vec2 screen) const { return reach().contains(ownPoint(screen)); }

// --- Copies

Held<Node> Node::clone() const {
  Held<Node> copy = make<Node>();
  copyTo(*copy);
  return copy;
}

// Handlers, press zoom, edges and the pressed and waiting states aren't copied, so whoever needs
// them sets them on the copy.
void Node::copyTo(Node& copy) const {
  copy.tag = tag;
  copy.word = word;
  copy.name = name;
  copy.zOrder = zOrder;
  copy.place = place;
  copy.pivot = pivot;
  copy.zoom = zoom;
  copy.extent = extent;
  copy.angle = angle;
  copy.colour = colour;
  copy.shownOpacity = shownOpacity;
  copy.ownLook = ownLook;
  copy.shown = shown;
  copy.takesTouch = takesTouch;
  copy.works = works;
  copy.passes = passes;
  copy.adds = adds;
  copy.below.reserve(below.size());
  for (const Held<Node>& child : below) {
    // The children are already sorted by z, so they can be appended without insert().
    copy.below.push_back(child->clone());
    copy.below.back()->above = &copy;
  }
}

// --- Layers

struct Layer::Kept : DrawList {
  Rect area;  // that was visible
};

Layer::Layer() : kept(std::make_unique<Kept>()) {}
Layer::~Layer() = default;

void Layer::drawTree(Painter& painter) const {
  // The area is compared first, whatever the other conditions say, so that it is up to date even
  // if the layer is stale anyway.
  if (const bool isResized = changeTo(kept->area, visibleArea()); isResized || isStale() || kept->edition != atlasEdition()) {
    kept->clear();
    Painter own(*kept);
    // Clears the stale marks on its way, so the next frame can use the kept list.
    Node::drawTree(own);
  }
  painter.append(*kept);
}
