// How the present map looks without anybody on it.
#pragma once
#include "engine/node.h"

// The ground where the screen shows it, by the node that lies at the scene's origin.
void drawGround(Painter&);
// Adds what stands on the ground as children, one for each row of the map. Their z is their depth: what
// stands further down on the screen is in front. A role's depth is how far below the origin it stands.
void addScenery(Node& crowd);
