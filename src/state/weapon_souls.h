// A soul in each of twelve positions of the hero's equipment. It climbs through seven qualities of ten levels, by
// refining with either of two materials; what is worn at the position decides how much of it comes to life.
#pragma once
#include "state/growing.h"
#include "state/items.h"

extern const Growing weaponSouls;  // by place; behind the places stands the progress towards the next level
constexpr int soulPlaces = 12, levelsOfQuality = 10;
constexpr int soulPositions[soulPlaces] = {0, 1, 2, 3, 4, 5, 6, 7, 15, 16, 17, 18};  // of the equipment

struct SoulRank {
  int quality = 1, level = 0;
};
SoulRank rankOf(int level);
int getEuipSoulOpen(int place);  // the highest quality that what he wears there brings to life; 0: none
int soulAlive(int place, int level, const Items& worn);  // as much of its level as that
const ItemRecord* pieceAt(int position, const Items& worn);  // of the equipment; nothing is worn there
// By refining of the first or the second kind.
Cost soulCost(const TableRow& step, int kind);
int soulProgress(const TableRow& step, int kind);
Sent send_msg_3_78(int kind, int place);  // refines it with the first or second material
