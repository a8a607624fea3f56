// Who takes a touch on a point of the screen, topmost first. All but the last let it pass.
#pragma once
#include <vector>

#include "engine/node.h"

std::vector<NodeRef> takersAt(Vec2 point);
