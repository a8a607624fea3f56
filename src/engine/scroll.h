// A view on something larger that is moved with a finger, the mouse wheel or by the client. Without touch
// (setTouchable) it stands still, and its buttons still work.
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

  // What is moved. Its children are placed from its lower left corner. Shorter content stands at the top.
  Node& content() const { return *inner; }
  void setContentSize(Size);

  // Where the content's lower left corner stands in the view: 0 shows the lower or the left end, the smallest
  // offset the other one. Movements that take a time slow down gently.
  float offset() const;
  void setOffset(float offset, float seconds = 0);
  void toStart(float seconds = 0);  // the top or the left end
  void toEnd(float seconds = 0);
  bool atStart() const;
  bool atEnd() const;

  // Once in each frame in which the content has moved or grown. For arrows, ask atStart() and atEnd().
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
  virtual void moved() {}              // another part is in view
  virtual void released(float speed);  // the finger has let go; pixels a second, up or to the left
  virtual void stopped() {}            // at the end of a movement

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
  float pulled = 0;                                      // by the finger since the last frame
  float from = 0, target = 0, duration = 0, passed = 0;  // while led
  float barTime = 0;                                     // seconds until the bar has faded
};
