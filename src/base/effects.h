// Creates frame animations and particles by the names that screens and tables use for them.
#pragma once
#include <functional>
#include <string_view>

#include "engine/frames.h"

// Finds a clip in res/effects/Effect_LL_Ani.json by its path, "Effect_Action/<id>" or
// "Role_Action/<model>/<action>/A<direction>". Returns nullptr for an unknown path.
const FrameClip* Effect_LL_Ani(std::string_view path);

// Whether the clip is in that file and its picture exists.
bool isDrawn(std::string_view clip);

// In all clips of a model its feet are this far below the clip's middle, so that its actions and layers fit together.
inline constexpr float feetBelowMiddle = 85;

// Plays a clip, once if `repeat` is 0, for ever if it is -1. At its end the node stays on the last frame or removes itself, and
// calls onEnd. The node's position is the clip's middle. A missing clip is reported, shows nothing and ends at once.
Held<Node> load_Ani2D(std::string_view path, int repeat, bool removeAtEnd = false, std::function<void()> onEnd = {});

// Creates one of the particle effects in res/particles/presets.xml, such as a flame. `factor` scales the particles.
Held<Node> Create_Particle(std::string_view name, float factor = 1);
