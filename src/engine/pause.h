// While the player uses another program or the device sleeps, the client may stand still. Afterwards timers and animations go on
// where they were, but whatever ends at a fixed time, such as a dungeon, has come nearer.
#pragma once

void skipTime(double seconds);
