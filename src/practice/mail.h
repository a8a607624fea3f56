// Letters that features send to a player.
#pragma once

class Player;

void sendSteelBack(Player&, int count);  // of gold weapons that have become something else
void sendSignReward(Player&, int day, int tier);  // of the luxury sign-in (state/king_sign.h)
