// Letters that features send to a player.
#pragma once
#include <map>

class Player;
struct PracticeCharacter;

constexpr char welcomeCode[] = "HAOYUN";  // which each hero reads in his first letter

void sendSteelBack(Player&, int count);           // returns the steel of gold weapons that were used up to make something else
void sendSignReward(Player&, int day, int tier);  // sends a reward of the luxury sign-in (state/king_sign.h)
void sendRankingPrize(Player&, int entry);        // `entry` is the row of huodongzi for the hero's place
void sendMinePrizes(Player&, int entry, bool withSpecial);  // likewise, for a day in the spirit mine
void sendChessPrize(Player&, int places);                   // `places` is the row of anqipaiming for the hero's place
void sendSeasonPrize(Player&);                              // for the first match that the hero wins each evening
void sendFirstBoutPrize(Player&, int tier);                 // for the day's first bout between servers
void sendTreasure(Player&, int treasure);                   // which the player has won in the lottery
void sendDrawPrize(Player&, int entry);                     // `entry` is the row of huodongzi that names the prize
void sendPoolShare(Player&, int ingots);                    // of the jade hall
void sendAbyssReward(Player&, int floor, bool inTime);      // for which the bag has no room
void sendDayPack(Player&, int pack);                        // which the player has paid for, but not claimed on its day

// The treasures that the player has won, by the second in which their letters were sent.
const std::map<int, int>& treasuresSent(PracticeCharacter&);
