// Rewards for the time in which the hero went on hunting while the player was away.
#pragma once

class Player;
void claimHangUp(Player&);
