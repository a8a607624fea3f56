// Who is marked in the world: whom the player has selected, or else whom the hero fights by himself.
#pragma once

inline int chosenRole = 0, pickedRole = 0;  // by their ids in view; 0 nobody
