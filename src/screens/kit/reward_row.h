// Shows rewards in a row of slots.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/widgets.h"

class TableRow;

struct Reward {
  int itemId = 0;
  std::optional<double> count;
  std::string countText;  // replaces the count
};
// Reads item ids and counts: "701001-500|801006-3".
std::vector<Reward> readRewards(std::string_view list, std::string_view joiner = "-");

struct RewardSlots {
  std::vector<Tag> slots;
  std::vector<Tag> names;  // labels for the items' names; each is a child of its slot
  float scale = 1;
  int nameSize = 20;
};
// Reads the column for the hero's class, such as "战士物品奖励" for warriors. It contains item ids without counts.
std::vector<Reward> rewardsOfClass(const TableRow&, std::string_view separator = "-");
// Shows a reward in each slot. Slots without one are hidden, and take no room in a row.
void g_InitItemCell(const Widgets&, const RewardSlots&, const std::vector<Reward>&);
