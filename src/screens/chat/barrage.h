// What players send across everybody's screen.
#pragma once

void clearBarrage();  // at once, also what is on its way
