// Suits of what the hero wears: a piece for each position, all for the same level. The more of them he wears
// together, the more they give him.
#pragma once
#include <vector>

#include "state/items.h"

struct EquipmentSuit {
  TableRow row;             // of the table zhuangbeitaozhuang; none when he wears nothing of any suit
  std::vector<int> pieces;  // worn ones and, for the other positions, what he could wear there
  int worn = 0;
};
EquipmentSuit getCurBestSuitList();  // the one of which he wears most

constexpr int suitSteps[] = {2, 4, 6, 8};  // so many pieces bring something
Attributes suitStep(const TableRow& suit, int pieces);
Attributes suitAttributes(const Items& worn);  // that all suits give together
