// Functions that use a scene as a player does, for tests without a window.
#pragma once
#include "engine/stage.h"

inline void pass(float seconds) {
  for (float passed = 0; passed + 1e-4f < seconds; passed += 1 / 60.f) passFrame(1 / 60.f);
}

inline void tapAt(Vec2 point) {
  touchBegan(point);
  touchEnded(point);
}

// Pulls with a finger that stays down, so that the view doesn't glide on.
inline void pull(Vec2 from, Vec2 way, int frames = 10) {
  touchBegan(from);
  for (int frame = 1; frame <= frames; ++frame) {
    touchMoved(from + way * (1.f * frame / frames));
    passFrame(1 / 60.f);
  }
}

inline void flick(Vec2 from, Vec2 way, int frames = 5) {
  pull(from, way, frames);
  touchEnded(from + way);
}

template <class T>
T& addView(Node& parent, Rect place) {
  T& view = parent.addNew<T>();
  view.setAnchor({0, 0});
  view.setPosition(place.x, place.y);
  view.setSize({place.width, place.height});
  return view;
}
