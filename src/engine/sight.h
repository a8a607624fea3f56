// Protects players from tapping something that has just appeared. When a window opens, or one closes and uncovers others, taps
// there are ignored for a moment: the finger was already on its way to something else. Dragging and holding work at once.
#pragma once
#include "engine/node.h"

void comesIntoSight(Node& window);
// For a button that does something else after a tap, or would spend again: ignores the second tap of a double tap.
void restsAfterTap(Node& button);
void leavesSight(const Node& window);  // call this before the window is removed
// While it exists, what opens and closes does so by itself, at the end of a countdown. Taps there are ignored for longer, since a
// player who is about to tap can't stop his finger any more.
struct ChangesByItself {
  ChangesByItself();
  ~ChangesByItself();
};
bool isTooNewToTap(Vec2 point);  // whether taps at this point are ignored at the moment
