// While the player is in another program, or his device sleeps, the client may stand still. Then timers and animations go on
// where they were, but what ends at a moment of its own, as a dungeon does, has come nearer.
#pragma once

void skipTime(double seconds);
