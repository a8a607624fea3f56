#include "engine/stage.h"

#include <algorithm>
#include <map>

#include "engine/change.h"
#include "engine/sight.h"
#include "engine/takers.h"
#include "engine/timer.h"

constexpr double firstMoment = 0.25;  // seconds; no player can see something new and tap it in less
constexpr double lateTap = 0.6;       // seconds in which a player may still tap what has closed by itself
constexpr double doubleTap = 0.4;     // seconds between the two taps of a double tap, at most

// On a slow device, taps are handled late and their effect becomes visible even later. So a change counts from the moment when
// the next frame has been drawn, but a tap is treated as if it had been made right after the last frame.
struct Moment {
  double at = runTime();
  int framesUntilSeen = 2;  // during the second frame, the picture of the first one is on the screen

  void date(double now) {
    if (framesUntilSeen > 0) {
      --framesUntilSeen;
      at = now;
    }
  }
  bool isWithin(double seconds) const { return runTime() < at + seconds; }
};

static bool isDragged(const Node&);

// A finger on the screen, with the nodes that get its touch.
struct Finger {
  Vec2 start, last;
  std::vector<Held<Node>> takers;    // topmost first
  std::vector<Held<Node>> draggers;  // innermost first
  Held<Node> dragger;                // the one that has taken the touch over
  Moment since;
  bool tooSoon = false;  // the takers have just appeared, so a tap isn't passed on to them

  // A button that doesn't work now is grey. It does nothing, but keeps taps from what lies below it.
  static bool isGreyButton(const Node& node) { return !node.takesTouch && node.ownLook == Look::grey && node.hasHandler(); }

  // Collects the nodes at a point, topmost first. Returns true once a node doesn't let the touch pass.
  bool collect(Node& node, Vec2 point) {
    if (!node.shown || !node.works || node.clipsTouch(point)) return false;
    const auto& children = node.below;
    auto child = children.rbegin();
    for (; child != children.rend() && (*child)->zOrder >= 0; ++child)
      if (collect(**child, point)) return true;
    if ((node.takesTouch || isGreyButton(node)) && node.covers(point)) {
      takers.emplace_back(&node);
      if (!node.passes) return true;
    }
    for (; child != children.rend(); ++child)
      if (collect(**child, point)) return true;
    return false;
  }

  // Whether the node is still on the screen. If it disappears below the finger, it hasn't been tapped.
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
    const Node::OnTouch handler = node.touches->handler;  // a copy, since the handler may replace itself
    const HandlerAtWork now(node);
    handler(node, touch);
  }

  // A finger that moves or stays down is meant for what it touches, even if that is new.
  bool isIgnored(const Touch& touch) const { return tooSoon && length(touch.point - start) < 12 && !isHeld(); }
  bool isHeld() const { return !since.isWithin(doubleTap); }

  void tellAll(const Touch& touch) {
    if (isIgnored(touch)) return;
    if (std::exchange(tooSoon, false)) tellAll({Phase::began, start, start, start});
    for (const Held<Node>& node : std::vector(takers)) tell(*node, touch);
  }

  // If several fingers are on a list, it isn't let go before the last one that drags it has lifted.
  static bool drag(Node& node, Touch touch) {
    if (touch.phase != Phase::began && isDragged(node)) touch.phase = Phase::moved;
    return node.isBelow(stage()) && node.dragged(touch);
  }

  void follow(const Touch& touch) {
    if (dragger) {
      drag(*dragger, touch);
      return;
    }
    for (const Held<Node>& candidate : draggers) {
      if (!drag(*candidate, touch)) continue;
      dragger = candidate;
      const std::vector<Held<Node>> pressed = std::exchange(takers, {});
      if (touch.phase == Phase::began) return;  // the takers haven't been told of this touch yet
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

// A change of what the player sees, after which taps are ignored for a moment.
struct Change {
  double lasts;
  NodeRef opened = {};
  std::vector<Rect> uncovered;  // areas that a closed window has uncovered
  std::vector<NodeRef> above;   // windows that stood above the closed one: they have covered these areas before, too
  Moment since;

  bool isOver() const { return !since.isWithin(lasts); }
  bool concerns(const Node& taker, Vec2 point) const {
    if (opened) return taker.isBelow(*opened);
    return std::ranges::any_of(uncovered, [point](const Rect& place) { return place.contains(point); }) &&
           std::ranges::none_of(above, [&taker](const NodeRef& node) { return taker.isBelow(*node); });
  }
};

std::map<int, Finger> fingers;  // those that are down
std::vector<Watcher> watchers;
std::vector<Change> changes;

// The screen that contains the node, or the node itself if it is one.
NodeRef screenWith(const Node& node) {
  const Node* screen = &node;
  while (screen->parent() && screen->parent()->parent() != &stage()) screen = screen->parent();
  return NodeRef(const_cast<Node&>(*screen));
}

// The second tap of a double tap isn't meant for a widget that has replaced the first one's target. But a player may close
// several windows as fast as he sees them.
struct LastTap {
  NodeRef taker, screen;
  int tag = -1, word = -1;
  std::string name;
  Vec2 point;
  Moment since{-1, 0};

  bool wasOnSomethingElse(const Node& now, Vec2 where) const {
    constexpr float wide = 30;  // pixels; the usual distance between two taps of a thumb
    const bool builtAnew = screen == screenWith(now) && now.tag == tag && now.name == name;
    const bool isSame = taker == NodeRef(const_cast<Node&>(now)) || builtAnew;
    const bool closesNext = word == Tag("close") && now.word == word;
    return since.isWithin(doubleTap) && length(where - point) < wide && !isSame && !closesNext && !isStillThere();
  }

 private:
  // If the first target is still there, this tap isn't the second one of a double tap on it: it is meant for a neighbour.
  bool isStillThere() const {
    const std::vector<NodeRef> takers = takersAt(point);
    return !takers.empty() && taker == takers.front();
  }
} lastTap;
double newFor = firstMoment;  // how long taps on what changes now are ignored
TextTarget* target = nullptr;

// A function, since systems register before main().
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
  return lastTap.wasOnSomethingElse(taker, point) ||
         std::ranges::any_of(changes, [&](const Change& change) { return !change.isOver() && change.concerns(taker, point); });
}

// Whether a widget has changed its meaning while the finger was on it. Then it hasn't been tapped.
bool hasChanged(const Finger& finger) {
  return !finger.takers.empty() && std::ranges::any_of(changes, [&](const Change& change) {
    return change.opened && !change.isOver() && change.since.at >= finger.since.at &&
           finger.takers.front()->isBelow(*change.opened);
  });
}

// Adds the areas of all touchable nodes. Rows are skipped, since they may be scrolled out of view; their list's area is enough.
void addTouchable(const Node& node, std::vector<Rect>& places) {
  if (!node.visible() || !node.enabled() || node.isRow) return;
  if (node.touchable()) {
    const Rect own = node.reach();
    const Vec2 a = node.screenPoint({own.x, own.y}), b = node.screenPoint({own.right(), own.top()});
    places.push_back({std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)});
  }
  for (const Held<Node>& child : node.children()) addTouchable(*child, places);
}

// Stores which nodes get the touch from now on.
void remember(int finger, const Finger& now) {
  const auto found = fingers.find(finger);
  if (found != fingers.end()) {
    found->second.dragger = now.dragger;
    found->second.takers = now.takers;
  }
}

// Once a finger drags a list, the others that rest on it press nothing any more: other rows come under them.
void releaseRows(const Held<Node>& list) {
  std::vector<Finger> resting;
  for (auto& [number, finger] : fingers) {
    if (finger.dragger || !std::ranges::count(finger.draggers, list)) continue;
    resting.push_back(finger);
    finger.takers.clear();
  }
  for (Finger& finger : resting) finger.tellAll({Phase::cancelled, finger.start, finger.last, finger.last});
}

void dateNews(float seconds) {
  const double now = runTime() + seconds;
  lastTap.since.date(now);
  for (Change& change : changes) change.since.date(now);
  for (auto& [number, finger] : fingers) finger.since.date(now);
}

// Passes a touch on that was held back (tooSoon) once the finger has stayed down long enough.
void tellOfHeld() {
  for (const auto& [number, finger] : fingers) {
    if (!finger.tooSoon || !finger.isHeld()) continue;
    Finger held = finger;
    fingers[number].tooSoon = false;
    return held.tellAll({Phase::moved, held.start, held.last, held.last});  // other fingers follow in the next frame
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

Vec2 besideDesign;

Rect grown(Vec2 by) { return {-by.x, -by.y, designSize.width + 2 * by.x, designSize.height + 2 * by.y}; }

// The root node. Touches in the black borders of very wide or high windows are ignored.
struct Stage : Node {
  bool clipsTouch(Vec2 point) const override { return !visibleArea().contains(point); }
};

}  // namespace

static bool isDragged(const Node& node) {
  return std::ranges::any_of(fingers, [&node](const auto& finger) { return finger.second.dragger.get() == &node; });
}

Node& stage() {
  static const Held<Node> root = [] {
    Held<Node> node = make<Stage>();
    node->coverScreen();
    return node;
  }();
  return *root;
}

Rect visibleArea() { return grown(besideDesign); }
Rect safeArea() {
  constexpr float usual = 48;  // beside the design area; windows with more are mostly those of phones
  return grown({std::max(std::min(besideDesign.x, usual), besideDesign.x - coveredEnd), besideDesign.y});
}
void showBeside(Vec2 beside) {
  if (changeTo(besideDesign, beside)) stage().changed();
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
  finish(finger, Phase::cancelled, nullptr);
  Finger& down = fingers[finger];
  down.start = down.last = point;
  arrangeContainers();
  down.collect(stage(), point);
  for (const Held<Node>& taker : down.takers)
    for (Node* node = taker.get(); node; node = node->parent())
      if (node->takesDrags() && std::find(down.draggers.begin(), down.draggers.end(), Held<Node>(node)) == down.draggers.end())
        down.draggers.emplace_back(node);
  if (target && std::none_of(down.takers.begin(), down.takers.end(),
                             [](const Held<Node>& node) { return dynamic_cast<TextTarget*>(node.get()) == target; }))
    focus(nullptr);
  const Touch touch{Phase::began, point, point, point};
  down.tooSoon = isNew(down, point);
  // A grey button ignores this touch. So does a waiting one, even if the answer arrives before the finger lifts: it is the second
  // tap of a double tap.
  std::erase_if(down.takers, [](const Held<Node>& taker) { return taker->waiting() || !taker->touchable(); });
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
  const bool wasDragging = static_cast<bool>(moved.dragger);
  moved.follow(touch);
  remember(finger, moved);
  if (moved.dragger && !wasDragging) releaseRows(moved.dragger);
  moved.tellAll(touch);
}

void touchEnded(Vec2 point, int finger) { finish(finger, Phase::ended, &point); }
void touchesCancelled() {
  while (!fingers.empty()) finish(fingers.begin()->first, Phase::cancelled, nullptr);
}

std::vector<NodeRef> takersAt(Vec2 point) {
  Finger probe;
  probe.collect(stage(), point);
  return {probe.takers.begin(), probe.takers.end()};
}

void turnWheel(Vec2 at, float lines) {
  tellWatchers({Phase::ended, at, at, at});
  const std::vector<NodeRef> takers = takersAt(at);
  if (takers.empty()) return;
  for (Held<Node> node(takers.front().get()); node; node = Held<Node>(node->parent()))
    if (node->turned(lines)) return;
}

void watchTouches(Node& owner, std::function<void(const Touch&)> watch) { watchers.push_back({owner, std::move(watch)}); }

void comesIntoSight(Node& window) { remember({.lasts = newFor, .opened = window}); }
ChangesByItself::ChangesByItself() { newFor = lateTap; }
ChangesByItself::~ChangesByItself() { newFor = firstMoment; }
void restsAfterTap(Node& button) { remember({.lasts = doubleTap, .opened = button}); }

void leavesSight(const Node& window) {
  Change change{.lasts = newFor};
  addTouchable(window, change.uncovered);
  for (const Node* node = &window; node->parent(); node = node->parent()) {
    const auto& siblings = node->parent()->children();
    for (auto above = siblings.rbegin(); above->get() != node; ++above) change.above.emplace_back(*above);
  }
  remember(std::move(change));
}

bool isTooNewToTap(Vec2 point) {
  if (!visibleArea().contains(point)) return true;  // the widget is still sliding in
  Finger probe;
  probe.collect(stage(), point);
  return isNew(probe, point);
}

void focus(TextTarget* wanted) {
  if (wanted == target) return;
  if (TextTarget* const before = std::exchange(target, wanted)) before->focusLost();
}
TextTarget* focused() { return target; }
