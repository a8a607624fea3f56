// The anniversary points. The wheel and the shops take them.
#pragma once
#include "practice/refusals.h"

class Player;

Refusal takePoints(Player&, int);  // and tells what is left
