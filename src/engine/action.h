// Movements, fades and waits. They run on a node by themselves, and end with it.
#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/geometry.h"
#include "engine/node.h"

enum class Ease { linear, exponentialOut, exponentialInOut, sineInOut, inOut, backOut, squareRoot };

class Action {
 public:
  Action ease(Ease) const;       // of a single movement or fade
  Action tagged(int tag) const;  // Node::stopAction(tag) finds it

  struct Running;  // an action at work on a node
  using Start = std::function<std::unique_ptr<Running>(Ease)>;
  explicit Action(Start start) : start(std::move(start)) {}

 private:
  friend class Node;
  friend Action sequence(std::vector<Action>);
  friend Action together(std::vector<Action>);
  friend Action repeated(Action, int);
  std::unique_ptr<Running> begin() const;
  Start start;
  Ease curve = Ease::linear;
  int tag = 0;
};

Action moveTo(float seconds, Vec2);
Action moveBy(float seconds, Vec2);  // several at once add up
Action scaleTo(float seconds, float x, float y);
inline Action scaleTo(float seconds, float both) { return scaleTo(seconds, both, both); }
Action rotateBy(float seconds, float degrees);
Action fadeTo(float seconds, int opacity);  // the node with its subtree
inline Action fadeIn(float seconds) { return fadeTo(seconds, 255); }
inline Action fadeOut(float seconds) { return fadeTo(seconds, 0); }
Action blink(float seconds, int times);
Action jump(float seconds, float height, int times = 1);
Action bezierBy(float seconds, Vec2 control1, Vec2 control2, Vec2 end);
Action wait(float seconds);
Action call(std::function<void()>);
Action sequence(std::vector<Action>);
Action together(std::vector<Action>);
inline constexpr int forEver = -1;
Action repeated(Action, int times);
