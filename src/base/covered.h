// What belongs to the world stands aside while a page, menu or dialog is open in its place.
#pragma once
#include <vector>

#include "engine/node.h"

bool isCovered(const Rect& place);  // on the screen
bool isWorldCovered();              // by something that the player reads; what an NPC says stands beside the hero
std::vector<NodeRef> windowsOver(const Node& page);  // opened above it; what only floats by isn't one
bool isInSight(const Node& page);                    // with nothing above it
