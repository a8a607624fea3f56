#pragma once
#include <functional>

#include "world/path.h"

// Called for each tap on free ground. Returns true if the tap had another purpose, so that the hero doesn't walk there.
inline std::function<bool(MapCell)> takesGroundTap;
