/*
 * Plays clips whose frames lie in one sheet. Each pass() advances the animation's time and hands
 * the moment to its child through showAt(), which picks the frame and sets the size and position
 * that draw() goes by. At the end the animation may remove itself, and then its callback runs.
 */
#include "engine/frames.h"

#include <cmath>

#include "engine/painter.h"
#include "engine/picture.h"

float FrameClip::seconds() const {
  float sum = 0;
  for (const Frame& frame : frames) sum += frame.seconds;
  return sum;
}

FrameSprite::FrameSprite(const FrameClip& clip, const Picture& sheet) : clip(&clip), sheet(&sheet) {}

float FrameSprite::length() const { return clip ? clip->seconds() : 0; }

void FrameSprite::showAt(float seconds) {
  if (!clip || clip->frames.empty()) return;
  // With frames of 0.5 s, 0.75 leaves 0.25 after the first and less than 0 after the second, so
  // the second is shown. Times past the end stay at the last frame.
  frame = 0;
  while (frame + 1 < clip->frames.size() && (seconds -= clip->frames[frame].seconds) >= 0) ++frame;
  const Rect& place = clip->frames[frame].place;
  setSize({place.width, place.height});
  // The place counts from the area's corner, the position from its middle: x 200 and width 100
  // give 200 + 50 - 256 = -6.
  setPosition(place.x + place.width / 2 - clipArea / 2, place.y + place.height / 2 - clipArea / 2);
  changed();
}

void FrameSprite::draw(Painter& painter) const {
  if (!sheet) return;
  const auto column = static_cast<float>(frame % clip->columns), row = static_cast<float>(frame / clip->columns);
  const auto& [width, height] = size();
  painter.picture(*sheet, {0, 0, width, height},
                  {column * clip->cell.width, sheet->size.height - row * clip->cell.height - height, width, height});
}

Held<Node> FrameSprite::clone() const {
  Held<FrameSprite> copy = clip ? make<FrameSprite>(*clip, *sheet) : make<FrameSprite>();
  copyTo(*copy);
  copy->frame = frame;
  return copy;
}

Animation::Animation(Held<Moving> moving, Playing wanted) : playing(std::move(wanted)) {
  // Without a moving part, an animation that doesn't loop ends in its first pass() and still calls
  // onEnd; a looping one never calls it.
  if (!moving) {
    ended = playing.loops;  // a clip without length can't be repeated
    return;
  }
  moving->tag = 1;
  moving->showAt(0);
  add(std::move(moving));
}

void Animation::pass(float seconds) {
  if (ended) return;
  auto* const moving = dynamic_cast<Moving*>(child(1).get());
  const float length = moving ? moving->length() : 0;
  time += seconds;
  if (playing.loops && length > 0) time = std::fmod(time, length);
  ended = !playing.loops && time >= length;
  if (moving && (ended || onScreen())) moving->showAt(std::min(time, length));
  if (!ended) return;
  // Taken out first, since remove() may destroy this animation; no member may be used after it.
  const std::function<void()> onEnd = std::exchange(playing.onEnd, {});
  if (playing.removesItself) remove();
  if (onEnd) onEnd();
}

Held<Node> Animation::clone() const {
  Held<Animation> copy = make<Animation>();
  copyTo(*copy);
  copy->playing.loops = playing.loops;
  copy->playing.removesItself = playing.removesItself;
  copy->time = time;
  copy->ended = ended;
  return copy;
}
