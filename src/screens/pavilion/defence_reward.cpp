// The result of the pavilion defence with the rewards of all waves. Closing it leaves the pavilion.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/result_panel.h"
#include "state/known_items.h"
#include "state/pavilion.h"
#include "state/resources.h"

namespace {

// Returns the sums of all rewards, in the order in which they were first gained.
std::vector<Reward> gains() {
  std::vector<Reward> all;
  for (const auto& [wave, rewards] : *defendRewards)
    for (const Drop& reward : rewards) {
      const auto known = std::ranges::find(all, reward.itemid, &Reward::itemId);
      if (known == all.end()) all.push_back({reward.itemid, reward.itemcount});
      else *known->count += reward.itemcount;
    }
  return all;
}

class DefendReward : public ResultPanel {
 public:
  DefendReward() : ResultPanel("守卫剑阁4") {
    for (const Tag button : {Tag("close"), Tag("done")}) leadOn(button, send_msg_7_35);
    leadOnIn("countdown", 10, "秒后副本自动关闭!", send_msg_7_35);
    listen(defendRewardsChanged, [this] { update(); });  // the reward of the last wave may come after the end
    if (defence->wave <= 1 && !defence->prizegot) write("nothing", "未能守住第一波，本次没有获得奖励");
    update();
  }

  void update() override {
    const std::vector<Reward> all = gains();
    const auto middle = all.begin() + std::min<std::ptrdiff_t>(std::ssize(all), perRow);
    g_InitItemCell(*this, row(0), {all.begin(), middle});
    g_InitItemCell(*this, row(perRow), {middle, all.end()});
    showIf(all.empty(), "nothing");
    showIf(!all.empty(), "first row");
    showIf(std::ssize(all) > perRow, "second row");
  }

 private:
  static constexpr int perRow = 5;
  static RewardSlots row(int first) {
    RewardSlots row;
    for (int place = first; place < first + perRow; ++place) {
      row.slots.push_back(nth("gain", place));
      row.names.push_back(nth("gain name", place));
    }
    return row;
  }
};

Slot<DefendReward> panel{[] {
  *defendRewards = {{1, {{GRT_GOLD, 20'000}, {items::dragonSteel, 1}}}, {2, {{GRT_GOLD, 40'000}, {items::skillPage, 2}}}};
  return panel.open();
}};
const Listening ended = defenceEnds.listen([] { PushUI(panel.open()); });

}  // namespace
