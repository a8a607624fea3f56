// Anniversary points, for which the mystery shops sell goods.
#pragma once
#include "practice/refusals.h"

class Player;

Refusal takePoints(Player&, int);  // takes points if there are enough, and tells the client how many are left
