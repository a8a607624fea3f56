// Finds the nodes that get a touch at a point of the screen, topmost first. All but the last let the touch pass.
#pragma once
#include <vector>

#include "engine/node.h"

std::vector<NodeRef> takersAt(Vec2 point);
