#include "screens/kit/reward_box.h"

#include "base/screen.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"

RewardBox::RewardBox(const ActivityCellRecord& cell, const Content& content) : Page("每日任务2") {
  onTap("close", Sound::close, [this] { close(); });
  onTap("claim", Sound::close, [this, cell] {
    claim(cell);
    close();
  });
  write("words", content.text);
  write("claim text", "领取奖励");
  showIf(content.claimable && !cell.get, "claim");
  grey("claim", !cell.can);
  std::vector<Reward> rewards = readRewards(content.rewards, ":");
  for (Reward& reward : rewards) reward.count = reward.count.value_or(1);
  g_InitItemCell(*this, {.slots = inRow("reward", 5), .names = inRow("reward name", 5)}, rewards);
}
