// What all waves together have brought. Whoever closes the panel leaves the pavilion.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/result_panel.h"
#include "state/pavilion.h"

namespace {

// In the order in which they were first gained.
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
    constexpr std::size_t perRow = 5;
    const std::vector<Reward> all = gains();
    const auto middle = all.begin() + std::min(all.size(), perRow);
    showGains({.slots = {11, 12, 13, 14, 15}, .names = {31, 32, 33, 34, 35}}, {all.begin(), middle});
    showGains({.slots = {16, 17, 18, 19, 20}, .names = {36, 37, 38, 39, 40}}, {middle, all.end()});
    showIf(all.size() > perRow, 5);
    for (const int button : {1, 2}) leadOn(button, send_msg_7_35);
    leadOnIn(3, 10, "秒后副本自动关闭!", send_msg_7_35);
  }
};

Slot<DefendReward> panel{[] {
  *defendRewards = {{1, {{701001, 20'000}, {801014, 1}}}, {2, {{701001, 40'000}, {801031, 2}}}};
  return panel.open();
}};
const Listening ended = defenceEnds.listen([] { PushUI(panel.open()); });
const Listening left = inDefence.listen([](bool inside) {
  if (!inside) panel.close();
});

}  // namespace
