// The jade that a player gains by recharging. The treasure bowl and the jade hall take it.
#pragma once

class Player;

int jadeOf(Player&);               // what is left
int jadeEverGained(Player&);       // with what has been taken
void takeJade(Player&, int jade);  // takes some and tells the client
