/*
 * Turns reward lists from tables into Reward values and draws these into slots. Both readers skip
 * empty entries. A reward without a count keeps an empty optional, which is passed to the icon as
 * it is.
 */
#include "screens/kit/reward_row.h"

#include "base/classes.h"
#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "world/roles.h"

std::vector<Reward> readRewards(std::string_view list, std::string_view joiner) {
  std::vector<Reward> rewards;
  for (const Cell entry : Split(list, "|")) {
    if (!entry) continue;
    const Pieces parts = Split(entry, joiner);
    Reward reward{.itemId = parts[0]};
    // "701001|801006-3" gives the first item no count and the second a count of 3.
    if (parts.size() > 1) reward.count = parts[1].number();
    rewards.push_back(std::move(reward));
  }
  return rewards;
}

std::vector<Reward> rewardsOfClass(const TableRow& row, std::string_view separator) {
  std::vector<Reward> rewards;
  for (const Cell item : Split(row[columnOfClass("战士物品奖励", PlayerPool.getHero()->job)], separator))
    if (item) rewards.push_back({item});
  return rewards;
}

void g_InitItemCell(const Widgets& on, const RewardSlots& row, const std::vector<Reward>& rewards) {
  for (std::size_t i = 0; i < row.slots.size(); ++i) {
    const Ref<Node> slot = on.widget(row.slots[i]);
    slot->setVisible(i < rewards.size());
    // The label keeps its old name here, but is hidden together with the slot.
    if (i >= rewards.size()) continue;
    const Reward& reward = rewards[i];
    CItemIcon& icon = iconIn(slot, row.scale);
    icon.setItemData(reward.itemId, reward.count);
    // Comes after setItemData(), so that the text wins over the count.
    if (!reward.countText.empty()) icon.setNumber(reward.countText);
    if (i < row.names.size())
      on.write(row.names[i], markup(row.nameSize, itemColour(reward.itemId), itemName(reward.itemId)), Align::centre);
  }
}
