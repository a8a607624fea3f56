// Tells what covers the world, so that things which belong to the world can wait until the player sees them.
#pragma once
#include <vector>

#include "engine/node.h"

bool isCovered(const Rect& place);  // whether a page, menu or dialog covers this area of the screen
bool isCovered(const Node&);
// Whether a window beneath the page covers it. Notices that lie beneath all screens don't count: they belong to the world.
bool isCoveredUnder(const Node& page, const Rect& place);
bool isWorldCovered();               // whether the player is reading a page, menu or dialog, except an NPC's, which leaves room
bool coversWorld(const Node& page);  // whether this one does it
std::vector<NodeRef> windowsOver(const Node& page);  // the windows above a page, without floating messages
bool isInSight(const Node& page);                    // whether no window is above the page
