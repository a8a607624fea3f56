// A tap means what the player saw. Neither a window that opens nor what lay beneath one that closes takes a tap in its first
// moment: the finger was on its way already, or taps twice. Dragging and holding work at once.
#pragma once
#include "engine/node.h"

void comesIntoSight(Node& window);
// Another tap on it would do something else, or spend again: it rests until a double tap is over.
void restsAfterTap(Node& button);
void leavesSight(const Node& window);  // called while it still stands in its place
bool isTooNewToTap(Vec2 point);        // what lies there
