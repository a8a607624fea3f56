// Letters that features send to a player.
#pragma once

class Player;

void sendSteelBack(Player&, int count);              // returns the steel of gold weapons that were used up to make something else
void sendSignReward(Player&, int day, int tier);     // sends a reward of the luxury sign-in (state/king_sign.h)
void sendRankingPrize(Player&, int entry);           // for the places of this row of huodongzi
void sendMinePrizes(Player&, int entry, bool both);  // of this row of huodongzi: the usual ones, or the special ones as well
void sendChessPrize(Player&, int places);            // for these places, a row of anqipaiming
void sendTreasure(Player&, int treasure);            // which the player has won in the lottery
