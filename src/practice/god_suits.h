// God suits of the practice world's characters.
#pragma once
#include "practice/refusals.h"

struct PracticeCharacter;
class Player;

void giveSuit(PracticeCharacter&, int item);  // into the bag that they have to themselves
void tellSuits(Player&, Refusal = Refusal::none);
