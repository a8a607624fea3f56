/*
 * Fills a window with a text and up to five rewards, and closes it as soon as the player claims.
 * For an activity, the button follows the cell's record: it is drawn from the record passed in,
 * and again whenever details of that activity arrive.
 */
#include "screens/kit/reward_box.h"

#include "base/screen.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "state/items.h"

RewardBox::RewardBox(const Content& content, std::function<void()> claim) : Page("每日任务2") {
  onTap("close", Sound::close, [this] { close(); });
  onTap("claim", Sound::close, [this, claim = std::move(claim)] {
    const Asker::Answer answered(asker);
    claim();
    close();
  });
  write("words", content.text);
  write("claim text", "领取奖励");
  std::vector<Reward> rewards = readRewards(content.rewards, content.joiner);
  // An entry without a count, such as "701002", is shown as one piece.
  for (Reward& reward : rewards) reward.count = reward.count.value_or(1);
  constexpr int places = 5;
  g_InitItemCell(*this, {.slots = inRow("reward", places)}, rewards);
  for (int i = 0; i < std::min<int>(places, std::ssize(rewards)); ++i) {
    const int item = rewards[i].itemId;
    write(nth("reward name", i), markup(20, itemColour(item), mydb_item_base_tbl[item]["物品名称|szName"]), Align::centre);
  }
}

// The claim holds a copy of the cell, so the caller's record needn't outlive the window.
RewardBox::RewardBox(const ActivityCellRecord& cell, const Content& content) : RewardBox(content, [cell] { claim(cell); }) {
  const auto offer = [this, claimable = content.claimable](const ActivityCellRecord& now) {
    showIf(claimable && !now.get, "claim");
    grey("claim", !now.can);
  };
  offer(cell);
  listen(activityDetailTold, [offer, cell](int mainId) {  // the player may have opened the box before the server's answer
    if (mainId != cell.mainid) return;
    // The answer is about the whole activity, so the box looks up its own cell by id.
    for (const ActivityCellRecord& now : g_OprateCellData(*ActivityInfo->detail(mainId)))
      if (now.id == cell.id) offer(now);
  });
}
