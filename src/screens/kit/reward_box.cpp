#include "screens/kit/reward_box.h"

#include "base/screen.h"
#include "screens/kit/reward_row.h"

RewardBox::RewardBox(const ActivityCellRecord& cell, const Content& content) : Page("每日任务2") {
  constexpr int claiming = 9063, closing = 63410;
  onTap(closing, Sound::close, [this] { close(); });
  onTap(claiming, Sound::close, [this, cell] {
    claim(cell);
    close();
  });
  write(64748, content.text);
  write(39934, "领取奖励");
  showIf(content.claimable && !cell.get, claiming);
  grey(claiming, !cell.can);
  std::vector<Reward> rewards = readRewards(content.rewards, ":");
  for (Reward& reward : rewards) reward.count = reward.count.value_or(1);
  g_InitItemCell(*this,
                 {.slots = {33228, 58657, 11259, 51332, 40239}, .names = {47649, 37783, 13956, 16055, 20223}},
                 rewards);
}
