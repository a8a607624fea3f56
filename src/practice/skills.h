// The hero's skills. A cast costs mana, raises the hero's anger and cools down. The features with monsters and other players
// decide whom it hits. `skill` is a row of the skill table.
#pragma once

class Player;

int percentOf(int skill);                    // the percentage in the skill's description
double percentOf(const Player&, int skill);  // with what strengthens this skill of the hero
