// Frame animations and particles by the names that screens and data call them by.
#pragma once
#include <functional>
#include <string_view>

#include "engine/frames.h"

// The clip table, res/effects/Effect_LL_Ani.json: clips by their paths, "Effect_Action/<id>" and
// "Role_Action/<model>/<action>/A<direction>". Nothing for a path that it lacks.
const FrameClip* Effect_LL_Ani(std::string_view path);

// Whether the operator has drawn the clip: the table knows it, and its sheet is there.
bool isDrawn(std::string_view clip);

// Plays a clip: repeat -1 again and again, 0 once. At its end it stays on its last frame or removes itself,
// and then calls onEnd. The node's place is the clip's middle. A clip that is missing is reported, shows
// nothing and ends at once.
Held<Node> load_Ani2D(std::string_view path, int repeat, bool removeAtEnd = false,
                      std::function<void()> onEnd = {});

// A flame, a shower of stars: res/particles/presets.xml. The factor makes the particles larger or smaller.
Held<Node> Create_Particle(std::string_view name, float factor = 1);
