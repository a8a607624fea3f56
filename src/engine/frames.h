// Frame animations. What one shows is its child with tag 1, which takes looks and blending.
#pragma once
#include <functional>
#include <vector>

#include "engine/animated.h"

struct Picture;

// A clip's frames lie in one picture, the sheet, as a grid: row after row from the top, each frame in the
// upper left corner of its cell.
struct FrameClip {
  int columns = 1;
  Size cell;  // the largest frame
  struct Frame {
    Rect place;  // in the clip's drawing area, from its lower left corner
    float seconds = 0;
  };
  std::vector<Frame> frames;
  float seconds() const;
};
inline constexpr float clipArea = 512;  // the drawing area is a square; it stands with its middle on the node

// Shows one moment of something that takes a while.
class Moving : public Node {
 public:
  virtual float length() const { return 0; }  // seconds
  virtual void showAt(float /*seconds*/) {}
};

class FrameSprite : public Moving {
 public:
  FrameSprite() = default;
  FrameSprite(const FrameClip& clip, const Picture& sheet);  // both outlive it
  float length() const override;
  void showAt(float seconds) override;
  void draw(Painter&) const override;
  Held<Node> clone() const override;

 private:
  const FrameClip* clip = nullptr;
  const Picture* sheet = nullptr;
  std::size_t frame = 0;
};

struct Playing {
  bool loops = false;
  bool removesItself = false;   // at the end; otherwise the last moment stays
  std::function<void()> onEnd;  // runs once, after that
};

class Animation : public Animated {
 public:
  Animation() = default;
  Animation(Held<Moving> moving, Playing);  // without anything to show it ends at once
  void pass(float seconds) override;
  Held<Node> clone() const override;

 private:
  Playing playing;
  float time = 0;
  bool ended = false;
};
