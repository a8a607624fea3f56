// The scene's root, the passing of frames, and what the player does with fingers and keys.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/node.h"

Node& stage();  // as large as the design area; screens, messages and the world hang below it

// One frame: what is polled, timers, actions. Drawing is the window's business.
void passFrame(float seconds);
// Called in every frame before timers run, for as long as the client runs: network answers and the like.
void pollEveryFrame(std::function<void()>);
// Called in every frame after timers and actions, with the seconds passed: animation of whole systems.
void animateEveryFrame(std::function<void(float)>);
// Keeps something alive until the event at work has been dealt with: a handler may drop what it belongs to.
void keepForNow(std::shared_ptr<void>);

// The node whose handler is at work, if any.
NodeRef handled();
class HandlerAtWork {
 public:
  explicit HandlerAtWork(Node&);
  ~HandlerAtWork();

 private:
  const NodeRef before;
};

// --- Input, in design pixels. The window calls these, and so do tests.
void touchBegan(Vec2, int finger = 0);
void touchMoved(Vec2, int finger = 0);
void touchEnded(Vec2, int finger = 0);
void touchCancelled(int finger = 0);
void turnWheel(Vec2 at, float lines);

// Sees every touch of the screen, on its node or not, and leaves it to all others. Ends with the node.
void watchTouches(Node& owner, std::function<void(const Touch&)>);

// --- Text goes to the field that has the focus.
class TextTarget {
 public:
  virtual ~TextTarget() = default;
  virtual void typed(const std::string& text) = 0;
  virtual void composing(const std::string& unfinished, int cursor) = 0;  // the input method's unfinished word
  enum class Key { backspace, remove, left, right, home, end, enter, escape, all };  // the last one marks the whole text
  virtual void pressed(Key) = 0;
  virtual Rect caret() const = 0;  // on the screen; the input method's candidates stand beside it
  virtual void focusLost() = 0;
};
void focus(TextTarget*);  // none: typing goes nowhere
TextTarget* focused();
