// Frame animations. The child with tag 1 draws what an Animation shows, so looks and blending are set on that child.
#pragma once
#include <functional>
#include <vector>

#include "engine/animated.h"

struct Picture;

// The frames of a clip lie in one picture, the sheet, in a grid: row by row from the top, each in the upper left corner of its
// cell.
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
inline constexpr float clipArea = 512;  // side of the drawing area, a square whose middle is the node's position

// Shows a moment of an animation.
class Moving : public Node {
 public:
  virtual float length() const { return 0; }  // seconds
  virtual void showAt(float /*seconds*/) {}
};

class FrameSprite : public Moving {
 public:
  FrameSprite() = default;
  FrameSprite(const FrameClip& clip, const Picture& sheet);  // both have to outlive the sprite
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
  bool removesItself = false;   // at its end; otherwise the last moment stays
  std::function<void()> onEnd;  // called once at the end, after the removal
};

class Animation : public Animated {
 public:
  Animation() = default;
  Animation(Held<Moving> moving, Playing);  // ends at once if `moving` is empty
  void pass(float seconds) override;
  Held<Node> clone() const override;

 private:
  Playing playing;
  float time = 0;
  bool ended = false;
};
