// The hero's team beside the world: who is in it, how they are, and what can be done about each. Without a team, the
// ways to one.
#pragma once
#include "base/list.h"

// Shows it as it is now. Members keep their rows, so it may be called whenever something has changed.
void showTeam(ListView, bool levels = true);
