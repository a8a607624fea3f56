// The root of the scene, the main loop's frames, and the player's input.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/node.h"

Node& stage();  // the root node, as large as the design area

// What the window shows: the design area in the middle and, if the window has another shape, more of the scene on two sides.
Rect visibleArea();
Rect safeArea();                         // the part of it for panels
inline constexpr float coveredEnd = 35;  // how much of each end of a wide phone cameras and round corners cover
void showBeside(Vec2);  // sets how much the window shows to either side of the design area, and above and below it

// Runs a frame: polls, timers, actions. It doesn't draw; the window does.
void passFrame(float seconds);
// Registers a function that every frame calls first, for network answers and the like.
void pollEveryFrame(std::function<void()>);
// Registers a function that every frame calls after timers and actions, with the seconds since the last one.
void animateEveryFrame(std::function<void(float)>);
// Keeps an object alive until the present event has been handled, since a handler may remove the object that it belongs to.
void keepForNow(std::shared_ptr<void>);

// The node whose handler is running, if any.
NodeRef handled();
class HandlerAtWork {
 public:
  explicit HandlerAtWork(Node&);
  ~HandlerAtWork();

 private:
  const NodeRef before;
};

// --- Input, in design pixels. Called by the window and by tests.
void touchBegan(Vec2, int finger = 0);
void touchMoved(Vec2, int finger = 0);
void touchEnded(Vec2, int finger = 0);
void touchesCancelled();  // the system has taken all fingers away, and may never tell that they have lifted
void turnWheel(Vec2 at, float lines);

// Calls the function for every touch anywhere on the screen, without taking it from others. Ends with the node. A turn of the wheel
// is a touch that ends at once.
void watchTouches(Node& owner, std::function<void(const Touch&)>);

// --- Typed text goes to the field that has the focus.
class TextTarget {
 public:
  virtual ~TextTarget() = default;
  virtual void typed(const std::string& text) = 0;
  virtual void composing(const std::string& unfinished, int cursor) = 0;             // the word that an input method is composing
  enum class Key { backspace, remove, left, right, home, end, enter, escape, all };  // all: select the whole text
  virtual void pressed(Key) = 0;
  virtual Rect caret() const = 0;  // on the screen; the input method shows its candidates beside it
  virtual void focusLost() = 0;
};
void focus(TextTarget*);  // nullptr: nothing has the focus
TextTarget* focused();
