// Weapon souls: one in each of twelve equipment positions. A soul has seven qualities of ten levels each, and is refined with
// either of two materials. The quality of the piece that is worn there limits how many of its levels count.
#pragma once
#include "state/growing.h"
#include "state/items.h"

extern const Growing weaponSouls;  // by place; further keys: progress towards the next level
constexpr int soulPlaces = 12, levelsOfQuality = 10;
constexpr int soulPositions[soulPlaces] = {0, 1, 2, 3, 4, 5, 6, 7, 15, 16, 17, 18};  // the equipment position of each place

struct SoulRank {
  int quality = 1, level = 0;
};
SoulRank rankOf(int level);
int getEuipSoulOpen(int place);                              // the highest quality that counts with the piece worn there; 0: none
int soulAlive(int place, int level, const Items& worn);      // the part of its level that counts
const ItemRecord* pieceAt(int position, const Items& worn);  // nullptr: nothing is worn there
// The price and the progress of refining with the first or the second material.
Cost soulCost(const TableRow& step, int kind);
int soulProgress(const TableRow& step, int kind);
Sent send_msg_3_78(int kind, int place);  // refines it with the first or second material
