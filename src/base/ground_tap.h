#pragma once
#include <functional>

#include "base/path.h"

// Sees every tap on free ground. True: it was for something else, and the hero doesn't walk there.
inline std::function<bool(MapCell)> takesGroundTap;
