// God suits of the practice world's characters.
#pragma once
#include "practice/refusals.h"

struct PracticeCharacter;
class Player;

void giveSuit(PracticeCharacter&, int item);  // puts it into the separate bag for god suits
void tellSuits(Player&, Refusal = Refusal::none);
