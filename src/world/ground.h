// Draws the present map without its roles.
#pragma once
#include "engine/node.h"

// Draws the part of the ground that is on the screen. The painter's origin has to be that of the scene.
void drawGround(Painter&);
// Adds the map's scenery as children, one for each row of the map. Their z order is their depth, the distance below the scene's
// origin: what stands further down on the screen is in front. Roles use the same depth.
void addScenery(Node& crowd);
