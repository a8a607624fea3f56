// While the player uses another program or the device sleeps, the client may stand still. Afterwards timers and animations
// continue where they were. This function only advances runTime() by the pause, so that less time is left until fixed moments,
// such as the end of a dungeon.
#pragma once

void skipTime(double seconds);
