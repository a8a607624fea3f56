// Rewards in a row of slots.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/widgets.h"

class TableRow;

struct Reward {
  int itemId = 0;
  std::optional<double> count;
  std::string countText;  // in place of the count
};
std::vector<Reward> readRewards(std::string_view list,
                                std::string_view joiner = "-");  // "701001-500|801006-3"

struct RewardSlots {
  std::vector<Tag> slots;
  std::vector<Tag> names;  // labels for the items' names; each lies in its slot
  float scale = 1;
  int nameSize = 20;
};
// Of a table's three columns that of the hero's class: "战士物品奖励" and its sisters.
std::vector<Reward> rewardsOfClass(const TableRow&, std::string_view separator = "-");  // ids alone
// One icon in each slot. Slots without a reward are hidden, and the row closes up around its middle.
void g_InitItemCell(const Widgets&, const RewardSlots&, const std::vector<Reward>&);
