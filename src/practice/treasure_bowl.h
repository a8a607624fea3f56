// The jade that a player has gathered. The treasure bowl and the jade hall take it.
#pragma once

class Player;

int jadeOf(Player&);
void takeJade(Player&, int jade);  // takes some and tells the client
