// The role that is marked in the world: the one that the player has selected (chosenRole), or else the foe that the hero fights
// by himself (pickedRole).
#pragma once

inline int chosenRole = 0, pickedRole = 0;  // Role::id; 0: none
