// Points of the battle pass. Recharges and daily missions bring them.
#pragma once

class Player;

void earnPassPoints(Player&, int points);  // adds points and tells the client
