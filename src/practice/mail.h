// Letters that features send to a player.
#pragma once

class Player;

void sendSteelBack(Player&, int count);           // returns the steel of gold weapons that were used up to make something else
void sendSignReward(Player&, int day, int tier);  // sends a reward of the luxury sign-in (state/king_sign.h)
