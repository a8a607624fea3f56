// Messages that players send across everybody's screen.
#pragma once

void clearBarrage();  // removes all texts at once, also while they move
