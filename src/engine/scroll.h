// A view on something larger that is moved with a finger, the mouse wheel or by the client. Without touch
// (setTouchable) it stands still, and its buttons still work.
#pragma once
#include <functional>

#include "engine/clip.h"

class Scroll : public Clip {
 public:
  enum class Direction : std::uint8_t { vertical, horizontal };

  Scroll();
  Direction direction() const { return heading; }
  void setDirection(Direction);

  // What is moved. Its children are placed from its lower left corner. Shorter content stands at the top.
  Node& content() const { return *inner; }
  void setContentSize(Size);

  // Where the content's lower left corner stands in the view: 0 shows the lower or the left end, and it falls
  // towards the other one. Over a time, all of these slow down gently.
  float offset() const;
  void setOffset(float offset, float seconds = 0);
  void toStart(float seconds = 0);  // the top or the left end
  void toEnd(float seconds = 0);
  void toPercent(float percent, float seconds = 0);  // 0 the start, 100 the end
  bool atStart() const;
  bool atEnd() const;

  // After the view or what is in it has moved or grown, once a frame. For arrows at the ends, ask atStart()
  // and atEnd().
  void onScroll(std::function<void()>);
  void showBar(bool);  // the thin bar that is there while the content moves

  bool takesDrags() const override { return touchable(); }
  bool dragged(const Touch&) override;
  bool turned(float lines) override;
  Held<Node> clone() const override;

 protected:
  bool vertical() const { return heading == Direction::vertical; }
  float viewLength() const { return vertical() ? size().height : size().width; }
  float way() const { return gone; }  // how far the content has moved away from its start
  void moveTo(float way, float seconds = 0);
  void copyTo(Scroll& copy) const;
  void sizeChanged() override;
  virtual void moved() {}              // the view shows another part, or is of another size
  virtual void released(float speed);  // a finger has let go; pixels a second towards the end
  virtual void stopped() {}            // after a movement

 private:
  class Bar;
  struct Moving;
  float range() const;
  void place(float way);
  void wake();
  bool pass(float seconds);

  Node* inner;
  Bar* bar;
  std::function<void()> handler;
  float gone = 0, speed = 0, pulled = 0;
  float from = 0, target = 0, duration = 0, passed = 0;
  Direction heading = Direction::vertical;
  bool dragging = false, awake = false, news = false, hasBar = true;
};
