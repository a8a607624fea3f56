// A view of larger content, which the player scrolls with a finger or the mouse wheel. If it isn't touchable (setTouchable), the
// player can't scroll, but buttons in the content still work.
#pragma once
#include <functional>

#include "engine/clip.h"
#include "engine/timer.h"

class Scroll : public ClipNode {
 public:
  enum class Direction : std::uint8_t { vertical, horizontal };

  Scroll();
  Direction direction() const { return heading; }
  void setDirection(Direction);

  // The node that is scrolled. Content that is shorter than the view stands at the top.
  Node& content() const { return *inner; }
  void setContentSize(Size);

  // The position of the content's lower left corner in the view: 0 shows the lower or left end, the smallest offset the opposite
  // one. Animated movements slow down towards their end.
  float offset() const;
  void setOffset(float offset, float seconds = 0);
  void toStart(float seconds = 0);  // the top or the left end
  void toEnd(float seconds = 0);
  bool atStart() const;
  bool atEnd() const;

  // Called once in each frame in which the content has moved or grown. Arrows can then be shown by atStart() and atEnd().
  void onScroll(std::function<void()>);
  void showBar(bool);  // the thin bar beside the content while it moves; on unless switched off

  bool takesDrags() const override { return touchable(); }
  bool dragged(const Touch&) override;
  bool turned(float lines) override;
  void drawTree(Painter&) const override;
  Held<Node> clone() const override;

 protected:
  bool vertical() const { return heading == Direction::vertical; }
  float along(Size size) const { return vertical() ? size.height : size.width; }
  float across(Size size) const { return vertical() ? size.width : size.height; }
  float viewLength() const { return along(size()); }
  float way() const { return gone; }  // how far the content has moved from its start
  void moveTo(float way, float seconds = 0);
  bool moving() const { return motion != Motion::none; }
  void copyTo(Scroll& copy) const;
  void sizeChanged() override;
  virtual void moved() {}              // another part of the content is in view
  virtual void released(float speed);  // the finger has let go; in pixels per second, up or to the left
  virtual void stopped() {}            // a movement has ended

 private:
  enum class Motion : std::uint8_t { none, dragged, gliding, led };
  float range() const;
  float within(float way) const;
  void place(float way);
  void stop();
  void wake();
  bool pass(float seconds);
  void glide(float seconds);
  void lead(float seconds);
  void fadeBar(float seconds);

  Node* inner;
  Held<Node> bar;
  Timer frames;  // runs while something moves
  std::function<void()> handler;
  Motion motion = Motion::none;
  Direction heading = Direction::vertical;
  bool hasBar = true, news = false;
  float gone = 0, speed = 0;
  float pulled = 0;                                      // distance that the finger has dragged since the last frame
  float from = 0, target = 0, duration = 0, passed = 0;  // of the present animated movement
  float barTime = 0;                                     // seconds until the bar has faded
};
