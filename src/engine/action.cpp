/*
 * Changes nodes over time by actions that can be combined. An Action is only a recipe: beginning
 * it creates a separate running object with its own state, so one recipe can serve many nodes and
 * repetitions. Node::run() puts that object into a shared list, which is advanced every frame.
 * Time flows down through nested actions, and what a finished step leaves over goes to the next,
 * so sequences don't lag behind. Stopping only sets a flag; the list is cleared at the end of the
 * frame.
 */
#include "engine/action.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/stage.h"

struct Action::Running {
  virtual ~Running() = default;
  // Runs the action and subtracts the time that it has used from `seconds`. Returns true once it has ended.
  virtual bool pass(Node&, float& seconds) = 0;
};

namespace {

using Running = Action::Running;

float eased(Ease ease, float t) {
  constexpr float pi = 3.14159265f;
  switch (ease) {
    case Ease::linear: return t;
    // The curve itself ends at about 0.999, so the end is set to exactly 1.
    case Ease::exponentialOut: return t >= 1 ? 1 : 1 - std::exp2(-10 * t);
    case Ease::exponentialInOut:
      if (t <= 0 || t >= 1) return t;
      return t < 0.5f ? std::exp2(20 * t - 10) / 2 : 1 - std::exp2(10 - 20 * t) / 2;
    case Ease::sineInOut: return (1 - std::cos(pi * t)) / 2;
    case Ease::inOut: return t < 0.5f ? std::pow(2 * t, 0.8f) / 2 : 1 - std::pow(2 - 2 * t, 0.8f) / 2;
    // Overshoots to about 1.1 at t = 0.58 and then returns, so a change must cope with shares
    // above 1.
    case Ease::backOut: return 1 + 2.70158f * std::pow(t - 1, 3.f) + 1.70158f * (t - 1) * (t - 1);
    case Ease::squareRoot: return std::sqrt(t);
  }
  return t;
}

// Applies a share of a change to a node: 0 is the beginning, 1 the whole change.
using Change = std::function<void(Node&, float share)>;
// Changes a node over time. `begin` is called when the change starts.
struct Tween : Running {
  Tween(float duration, Ease ease, std::function<Change(Node&)> begin)
      : duration(duration), ease(ease), begin(std::move(begin)) {}
  bool pass(Node& node, float& seconds) override {
    // The start is read at the first pass, not when the action is created. In a sequence, a change
    // therefore starts from what the earlier steps have left.
    if (!change) change = begin(node);
    passed += seconds;
    // The tolerance absorbs rounding in the summed frame times. It also ends a duration of 0 here,
    // before anything is divided by it.
    const bool ended = passed + 1e-5f >= duration;
    change(node, ended ? 1 : eased(ease, passed / duration));
    // With a duration of 0.3 and 0.35 passed, 0.05 is left for the next step. The tolerance can
    // end a change slightly early, hence the lower limit.
    seconds = ended ? std::max(0.f, passed - duration) : 0;
    return ended;
  }
  float duration, passed = 0;
  Ease ease;
  std::function<Change(Node&)> begin;
  Change change;
};

Action tween(float duration, std::function<Change(Node&)> begin) {
  return Action([=](Ease ease) { return std::make_unique<Tween>(duration, ease, begin); });
}

// Adds to the position instead of setting it, so that several movements can run at the same time.
Change along(std::function<Vec2(float)> path) {
  // `given` is what this movement has added so far. For a way of 100, shares 0.3 and then 0.5 add
  // 30 and then 20.
  return [path = std::move(path), given = Vec2{}](Node& node, float share) mutable {
    const Vec2 due = path(share);
    node.setPosition(node.position() + due - given);
    given = due;
  };
}

struct Call : Running {
  explicit Call(std::function<void()> function) : function(std::move(function)) {}
  // Leaves `seconds` untouched, so the next step gets the whole time.
  bool pass(Node&, float&) override {
    function();
    return true;
  }
  std::function<void()> function;
};

// Points to the running action's flag that tells whether one of its own steps has stopped it.
const bool* stopped = nullptr;

// Runs steps one after another, asking for each only when the one before has ended. Several short
// steps can pass in one frame.
struct InTurn : Running {
  InTurn(std::function<std::unique_ptr<Running>(int)> next) : next(std::move(next)) {}
  bool pass(Node& node, float& seconds) override {
    // The limit is for endless repetitions of actions without duration, which would never return.
    for (int steps = 0; steps < 1000; ++steps) {
      if (!current && !(current = next(index++))) return true;
      // The flag is read after the step, since a function called by it may have stopped this
      // action; no further step may begin then.
      if (!current->pass(node, seconds) || *stopped) return false;
      current = nullptr;
    }
    return false;
  }
  std::function<std::unique_ptr<Running>(int)> next;  // nullptr after the last step
  std::unique_ptr<Running> current;
  int index = 0;
};

struct AtOnce : Running {
  bool pass(Node& node, float& seconds) override {
    float least = seconds;
    for (std::unique_ptr<Running>& part : parts) {
      if (*stopped) return false;
      float own = seconds;
      if (part && part->pass(node, own)) part = nullptr;
      least = std::min(least, own);
    }
    seconds = least;
    return std::all_of(parts.begin(), parts.end(), [](const auto& part) { return !part; });
  }
  std::vector<std::unique_ptr<Running>> parts;
};

struct AtWork {
  Ref<Node> node;
  int tag;
  std::unique_ptr<Running> action;
  bool stopped = false;
};
// While the actions run, new ones are only appended, since a step may start and stop actions. Never destroyed, since static nodes
// may be destroyed later when the client ends.
auto& atWork = *new std::vector<std::shared_ptr<AtWork>>;

void advance(float seconds) {
  // Actions added during this frame wait for the next one.
  const std::size_t started = atWork.size();
  for (std::size_t i = 0; i < started; ++i) {
    // A copy of the pointer, because a step that starts another action can move the list's
    // storage.
    const std::shared_ptr<AtWork> work = atWork[i];
    // Holds the node during the step, so that it may remove itself.
    const Held<Node> node(work->node.get());
    float left = seconds;
    stopped = &work->stopped;
    if (!node || (!work->stopped && work->action->pass(*node, left))) work->stopped = true;
  }
  // Removal waits until here, so that the indexes stay valid during the loop.
  std::erase_if(atWork, [](const auto& work) { return work->stopped; });
}
// Registers advance() while the program's static objects are initialised; the value itself isn't
// needed.
[[maybe_unused]] const bool joined = (animateEveryFrame(advance), true);

}  // namespace

// Returns a changed copy. Only tweens use the curve: sequences, groups and repetitions ignore it,
// and their parts keep their own.
Action Action::ease(Ease wanted) const {
  Action action = *this;
  action.curve = wanted;
  return action;
}
Action Action::tagged(int wanted) const {
  Action action = *this;
  action.tag = wanted;
  return action;
}
std::unique_ptr<Running> Action::begin() const { return start(curve); }

void Node::run(const Action& action) { atWork.push_back(std::make_shared<AtWork>(AtWork{this, action.tag, action.begin()})); }
// Leaves the node as it is at that moment, without jumping to the end of the change.
void Node::stopAction(int wanted) {
  for (const auto& work : atWork)
    if (work->tag == wanted && work->node.get() == this) work->stopped = true;
}
// Reaches the nodes below this one too, whatever the tag.
void Node::stopActions() {
  for (const auto& work : atWork)
    if (const Node* node = work->node.get(); node && node->isBelow(*this)) work->stopped = true;
}

Action moveBy(float seconds, Vec2 way) {
  return tween(seconds, [=](Node&) { return along([=](float share) { return way * share; }); });
}
Action moveTo(float seconds, Vec2 target) {
  // The way is fixed at the start, so another movement at the same time shifts the place where
  // this one ends.
  return tween(seconds, [=](Node& node) { return along([way = target - node.position()](float share) { return way * share; }); });
}
Action bezierBy(float seconds, Vec2 control1, Vec2 control2, Vec2 end) {
  return tween(seconds, [=](Node&) {
    return along([=](float t) {
      const float rest = 1 - t;
      // The points are relative to the start, whose own term is therefore zero and left out.
      return control1 * (3 * rest * rest * t) + control2 * (3 * rest * t * t) + end * (t * t * t);
    });
  });
}
Action jump(float seconds, float height, int times) {
  return tween(seconds, [=](Node&) {
    return along([=](float share) {
      const float t = share >= 1 ? 0 : std::fmod(share * times, 1.f);
      // The factor 4 makes the peak exactly `height` at t = 0.5. With 2 jumps that is at share
      // 0.25 and again at 0.75.
      return Vec2{0, height * 4 * t * (1 - t)};
    });
  });
}
Action scaleTo(float seconds, float x, float y) {
  return tween(seconds, [=](Node& begun) {
    // Sets the scale outright, unlike the movements, so two of these at once overwrite each other.
    return [=, from = begun.scale()](Node& node, float share) {
      node.setScale(from.x + (x - from.x) * share, from.y + (y - from.y) * share);
    };
  });
}
Action rotateBy(float seconds, float degrees) {
  return tween(seconds, [=](Node&) {
    return [=, turned = 0.f](Node& node, float share) mutable {
      // Adds only the growth since the last call: 90 degrees from share 0.2 to 0.5 turn by 27.
      node.setRotation(node.rotation() + degrees * (share - std::exchange(turned, share)));
    };
  });
}
Action fadeTo(float seconds, int opacity) {
  return tween(seconds, [=](Node& begun) {
    return [=, from = begun.opacity()](Node& node, float share) {
      node.setOpacity(static_cast<int>(std::lround(from + (opacity - from) * share)));
    };
  });
}
Action blink(float seconds, int times) {
  return tween(seconds, [=](Node& begun) {
    return [=, before = begun.visible()](Node& node, float share) {
      // Each blink is hidden in its first half and visible in its second. The end restores the
      // visibility from before.
      node.setVisible(share >= 1 ? before : std::fmod(share * times, 1.f) > 0.5f);
    };
  });
}
Action wait(float seconds) {
  return tween(seconds, [](Node&) { return [](Node&, float) {}; });
}
Action call(std::function<void()> function) {
  return Action([function = std::move(function)](Ease) { return std::make_unique<Call>(function); });
}
Action sequence(std::vector<Action> parts) {
  return Action([parts = std::move(parts)](Ease) {
    return std::make_unique<InTurn>(
        [parts](int index) { return index < static_cast<int>(parts.size()) ? parts[index].begin() : nullptr; });
  });
}
Action together(std::vector<Action> parts) {
  return Action([parts = std::move(parts)](Ease) {
    auto all = std::make_unique<AtOnce>();
    for (const Action& part : parts) all->parts.push_back(part.begin());
    return all;
  });
}
Action repeated(Action action, int times) {
  return Action([=](Ease) {
    // Every round begins the action anew, so relative movements go on from where the last one
    // ended. A count of 0 ends at once.
    return std::make_unique<InTurn>([=](int index) { return times == forEver || index < times ? action.begin() : nullptr; });
  });
}
