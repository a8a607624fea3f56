#include "engine/stage.h"

#include <algorithm>
#include <map>

#include "engine/sight.h"
#include "engine/takers.h"
#include "engine/timer.h"

constexpr double firstMoment = 0.25;  // nobody sees, thinks and taps in less
constexpr double doubleTap = 0.4;     // its halves lie no further apart

// A slow device deals with a tap long after it was made, and shows what has come of it later still. So what has happened since
// the last frame counts from when the next one has been drawn, while a tap is taken for one that was made right behind the last.
struct Moment {
  double at = runTime();
  int framesUntilSeen = 2;  // in the second, the picture of the first is on the screen

  void date(double now) {
    if (framesUntilSeen > 0) --framesUntilSeen, at = now;
  }
  bool isWithin(double seconds) const { return runTime() < at + seconds; }
};

// One finger on the screen, with the nodes that take its touch.
struct Finger {
  Vec2 start, last;
  std::vector<Held<Node>> takers;    // topmost first
  std::vector<Held<Node>> draggers;  // innermost first
  Held<Node> dragger;                // the one that has taken over
  Moment since;
  bool tooSoon = false;              // the takers are so new that they don't know of it

  // Goes through the tree from the top; true once a node has kept the touch.
  bool collect(Node& node, Vec2 point) {
    if (!node.shown || !node.works || node.clipsTouch(point)) return false;
    const auto& children = node.below;
    auto child = children.rbegin();
    for (; child != children.rend() && (*child)->zOrder >= 0; ++child)
      if (collect(**child, point)) return true;
    if (node.takesTouch && node.covers(point)) {
      takers.emplace_back(&node);
      if (!node.passes) return true;
    }
    for (; child != children.rend(); ++child)
      if (collect(**child, point)) return true;
    return false;
  }

  // What goes while the finger is on it hasn't been tapped.
  static bool takesTaps(const Node& node) {
    for (const Node* each = &node; each; each = each->parent())
      if (!each->shown || !each->works) return false;
    return node.takesTouch && !node.waits;
  }

  void tell(Node& node, Touch touch) {
    if (!node.isBelow(stage())) return;
    touch.inside = node.covers(touch.point);
    if (touch.phase == Phase::ended && !(touch.inside && takesTaps(node))) touch.phase = Phase::cancelled;
    if (!node.hasHandler() || (node.waits && touch.phase != Phase::cancelled)) return;
    node.press(touch.inside && (touch.phase == Phase::began || touch.phase == Phase::moved));
    const Node::OnTouch handler = node.touches->handler;  // it may replace itself
    const HandlerAtWork now(node);
    handler(node, touch);
  }

  // A finger that moves or stays is aimed at what it touches.
  bool isIgnored(const Touch& touch) const { return tooSoon && length(touch.point - start) < 12 && !isHeld(); }
  bool isHeld() const { return !since.isWithin(doubleTap); }

  void tellAll(const Touch& touch) {
    if (isIgnored(touch)) return;
    if (std::exchange(tooSoon, false)) tellAll({Phase::began, start, start, start});
    for (const Held<Node>& node : std::vector(takers)) tell(*node, touch);
  }

  void follow(const Touch& touch) {
    if (dragger) {
      if (dragger->isBelow(stage())) dragger->dragged(touch);
      return;
    }
    for (const Held<Node>& candidate : draggers) {
      if (!candidate->isBelow(stage()) || !candidate->dragged(touch)) continue;
      dragger = candidate;
      const std::vector<Held<Node>> pressed = std::exchange(takers, {});
      if (touch.phase == Phase::began) return;  // nobody knows of it yet
      Touch cancelled = touch;
      cancelled.phase = Phase::cancelled;
      for (const Held<Node>& node : pressed) tell(*node, cancelled);
      return;
    }
  }
};

namespace {

struct Watcher {
  NodeRef owner;
  std::function<void(const Touch&)> watch;
};

// Of what the player sees.
struct Change {
  double lasts;
  NodeRef opened = {};
  std::vector<Rect> uncovered;  // by a window that has closed
  std::vector<NodeRef> above;   // what stood above that one
  Moment since;

  bool isOver() const { return !since.isWithin(lasts); }
  bool concerns(const Node& taker, Vec2 point) const {
    if (opened) return taker.isBelow(*opened);
    return std::ranges::any_of(uncovered, [point](const Rect& place) { return place.contains(point); }) &&
           std::ranges::none_of(above, [&taker](const NodeRef& node) { return taker.isBelow(*node); });
  }
};

std::map<int, Finger> fingers;
std::vector<Watcher> watchers;
std::vector<Change> changes;

// The screen that the node stands on, or is.
NodeRef screenWith(const Node& node) {
  const Node* screen = &node;
  while (screen->parent() && screen->parent()->parent() != &stage()) screen = screen->parent();
  return NodeRef(const_cast<Node&>(*screen));
}

// The second half of a double tap isn't meant for a widget that has taken the place of the one tapped first. But a pile of
// windows may be closed as fast as they are seen.
struct LastTap {
  NodeRef taker, screen;
  int tag = -1, word = -1;
  std::string name;
  Vec2 point;
  Moment since{-1, 0};

  bool wasOnSomethingElse(const Node& now, Vec2 where) const {
    constexpr float wide = 30;  // as two taps of one thumb lie apart
    const bool builtAnew = screen == screenWith(now) && now.tag == tag && now.name == name;
    const bool isSame = taker == NodeRef(const_cast<Node&>(now)) || builtAnew;
    const bool closesNext = word == Tag("close") && now.word == word;
    return since.isWithin(doubleTap) && length(where - point) < wide && !isSame && !closesNext && !isStillThere();
  }

 private:
  // Then the first tap has missed its target, or this one is meant for a neighbour.
  bool isStillThere() const {
    const std::vector<NodeRef> takers = takersAt(point);
    return !takers.empty() && taker == takers.front();
  }
} lastTap;
TextTarget* target = nullptr;

// Whole systems join before main() begins.
auto& polled() {
  static std::vector<std::function<void()>> functions;
  return functions;
}
auto& animated() {
  static std::vector<std::function<void(float)>> functions;
  return functions;
}

auto& keptForNow() {
  static auto& kept = *new std::vector<std::shared_ptr<void>>;
  return kept;
}

NodeRef& atWork() {
  static NodeRef node;
  return node;
}

void tellWatchers(const Touch& touch) {
  std::erase_if(watchers, [](const Watcher& watcher) { return !watcher.owner; });
  for (const Watcher& watcher : std::vector(watchers))
    if (watcher.owner && watcher.owner->onScreen()) watcher.watch(touch);
}

void remember(Change change) {
  std::erase_if(changes, [](const Change& earlier) { return earlier.isOver(); });
  changes.push_back(std::move(change));
}

bool isNew(const Finger& finger, Vec2 point) {
  if (finger.takers.empty()) return false;
  const Node& taker = *finger.takers.front();
  return lastTap.wasOnSomethingElse(taker, point) || std::ranges::any_of(changes, [&](const Change& change) {
           return !change.isOver() && change.concerns(taker, point);
         });
}

// A widget that has changed its meaning since the finger went down on it hasn't been tapped either.
bool hasChanged(const Finger& finger) {
  return !finger.takers.empty() && std::ranges::any_of(changes, [&](const Change& change) {
    return change.opened && !change.isOver() && change.since.at >= finger.since.at &&
           finger.takers.front()->isBelow(*change.opened);
  });
}

// Rows may have been scrolled out of sight; their list is there in any case.
void addTouchable(const Node& node, std::vector<Rect>& places) {
  if (!node.visible() || !node.enabled() || node.isRow) return;
  if (node.touchable()) {
    const Vec2 a = node.screenPoint({0, 0}), b = node.screenPoint({node.size().width, node.size().height});
    places.push_back({std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)});
  }
  for (const Held<Node>& child : node.children()) addTouchable(*child, places);
}

// Keeps which nodes have the touch from now on.
void remember(int finger, const Finger& now) {
  const auto found = fingers.find(finger);
  if (found != fingers.end()) found->second.dragger = now.dragger, found->second.takers = now.takers;
}

void dateNews(float seconds) {
  const double now = runTime() + seconds;
  lastTap.since.date(now);
  for (Change& change : changes) change.since.date(now);
  for (auto& [number, finger] : fingers) finger.since.date(now);
}

// Tells the nodes below a finger that stays down, as soon as that is plain.
void tellOfHeld() {
  for (const auto& [number, finger] : fingers) {
    if (!finger.tooSoon || !finger.isHeld()) continue;
    Finger held = finger;
    fingers[number].tooSoon = false;
    return held.tellAll({Phase::moved, held.start, held.last, held.last});  // another one's turn is in the next frame
  }
}

void finish(int finger, Phase phase, const Vec2* point) {
  const auto found = fingers.find(finger);
  if (found == fingers.end()) return;
  Finger done = std::move(found->second);
  fingers.erase(found);
  if (hasChanged(done)) phase = Phase::cancelled;
  const Touch touch{phase, done.start, done.last, point ? *point : done.last};
  tellWatchers(touch);
  done.follow(touch);
  if (phase == Phase::ended && !done.takers.empty() && !done.isIgnored(touch)) {
    Node& taker = *done.takers.front();
    lastTap = {taker, screenWith(taker), taker.tag, taker.word, taker.name, done.start, {}};
  }
  done.tellAll(touch);
}

bool isOnScreen(Vec2 point) { return Rect{0, 0, designSize.width, designSize.height}.contains(point); }

// Beside it wide screens are black: a thumb that rests there touches nothing.
struct Stage : Node {
  bool clipsTouch(Vec2 point) const override { return !isOnScreen(point); }
};

}  // namespace

Node& stage() {
  static const Held<Node> root = [] {
    Held<Node> node = make<Stage>();
    node->setAnchor({0, 0});
    node->setSize(designSize);
    return node;
  }();
  return *root;
}

NodeRef handled() { return atWork(); }
HandlerAtWork::HandlerAtWork(Node& node) : before(std::exchange(atWork(), NodeRef(node))) {}
HandlerAtWork::~HandlerAtWork() { atWork() = before; }

void passFrame(float seconds) {
  std::exchange(keptForNow(), {});
  for (const auto& poll : polled()) poll();
  dateNews(seconds);
  advanceTimers(seconds);
  tellOfHeld();
  for (const auto& animate : animated()) animate(seconds);
  arrangeContainers();
}

void pollEveryFrame(std::function<void()> poll) { polled().push_back(std::move(poll)); }
void animateEveryFrame(std::function<void(float)> animate) { animated().push_back(std::move(animate)); }
void keepForNow(std::shared_ptr<void> thing) { keptForNow().push_back(std::move(thing)); }

void touchBegan(Vec2 point, int finger) {
  touchCancelled(finger);
  Finger& down = fingers[finger];
  down.start = down.last = point;
  arrangeContainers();
  down.collect(stage(), point);
  for (const Held<Node>& taker : down.takers)
    for (Node* node = taker.get(); node; node = node->parent())
      if (node->takesDrags() &&
          std::find(down.draggers.begin(), down.draggers.end(), Held<Node>(node)) == down.draggers.end())
        down.draggers.emplace_back(node);
  if (target && std::none_of(down.takers.begin(), down.takers.end(), [](const Held<Node>& node) {
        return dynamic_cast<TextTarget*>(node.get()) == target;
      }))
    focus(nullptr);
  const Touch touch{Phase::began, point, point, point};
  down.tooSoon = isNew(down, point);
  // Not even if the answer comes before the finger lifts: this is the second half of a double tap.
  std::erase_if(down.takers, [](const Held<Node>& taker) { return taker->waiting(); });
  Finger copy = down;  // a handler may end every touch
  tellWatchers(touch);
  copy.follow(touch);
  remember(finger, copy);
  copy.tellAll(touch);
}

void touchMoved(Vec2 point, int finger) {
  const auto found = fingers.find(finger);
  if (found == fingers.end() || found->second.last == point) return;
  const Touch touch{Phase::moved, found->second.start, found->second.last, point};
  Finger moved = found->second;
  found->second.last = point;
  found->second.tooSoon = moved.isIgnored(touch);
  tellWatchers(touch);
  moved.follow(touch);
  remember(finger, moved);
  moved.tellAll(touch);
}

void touchEnded(Vec2 point, int finger) { finish(finger, Phase::ended, &point); }
void touchCancelled(int finger) { finish(finger, Phase::cancelled, nullptr); }

std::vector<NodeRef> takersAt(Vec2 point) {
  Finger probe;
  probe.collect(stage(), point);
  return {probe.takers.begin(), probe.takers.end()};
}

void turnWheel(Vec2 at, float lines) {
  const std::vector<NodeRef> takers = takersAt(at);
  if (takers.empty()) return;
  for (Held<Node> node(takers.front().get()); node; node = Held<Node>(node->parent()))
    if (node->turned(lines)) return;
}

void watchTouches(Node& owner, std::function<void(const Touch&)> watch) {
  watchers.push_back({owner, std::move(watch)});
}

void comesIntoSight(Node& window) { remember({.lasts = firstMoment, .opened = window}); }
void restsAfterTap(Node& button) { remember({.lasts = doubleTap, .opened = button}); }

void leavesSight(const Node& window) {
  Change change{.lasts = firstMoment};
  addTouchable(window, change.uncovered);
  for (const Node* node = &window; node->parent(); node = node->parent()) {
    const auto& siblings = node->parent()->children();
    for (auto above = siblings.rbegin(); above->get() != node; ++above) change.above.emplace_back(*above);
  }
  remember(std::move(change));
}

bool isTooNewToTap(Vec2 point) {
  if (!isOnScreen(point)) return true;  // it still slides in
  Finger probe;
  probe.collect(stage(), point);
  return isNew(probe, point);
}

void focus(TextTarget* wanted) {
  if (wanted == target) return;
  if (TextTarget* const before = std::exchange(target, wanted)) before->focusLost();
}
TextTarget* focused() { return target; }
