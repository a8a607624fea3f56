// Equipment suits: a piece for each position, all of the same level. The more pieces of a suit the hero wears, the more it gives
// him.
#pragma once
#include <vector>

#include "state/items.h"

struct EquipmentSuit {
  TableRow row;             // of the table zhuangbeitaozhuang; empty if the hero wears no piece of any suit
  std::vector<int> pieces;  // the worn pieces, and for the other positions the pieces that would fit
  int worn = 0;
};
EquipmentSuit getCurBestSuitList();  // the suit of which the hero wears most pieces

constexpr int suitSteps[] = {2, 4, 6, 8};  // numbers of pieces with a bonus
Attributes suitStep(const TableRow& suit, int pieces);
Attributes suitAttributes(const Items& worn);  // the bonuses of all suits together

// Enhancing all eight positions alike gives the body a bonus. Its step depends on the lowest of the positions' levels.
struct BodySteps {
  TableRow reached, next;  // of the table qianghuashuxing
};
BodySteps bodySteps(int lowestLevel);
int levelOfBody(const TableRow& step);
Attributes bodyBonus(const TableRow& step, int job);
