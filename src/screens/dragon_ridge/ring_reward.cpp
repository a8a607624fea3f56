// The reward of a finished ring quest on the ridge: single for free, double or triple for ingots.
#include "base/screen.h"
#include "screens/dragon_ridge.h"
#include "screens/kit/npc_question.h"
#include "screens/kit/reward_row.h"
#include "state/dragon_ridge.h"
#include "state/quests.h"
#include "state/resources.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

// The dialog offers the same reward one, two or three times, and the table of offers gives each
// its caption and price column, where a null column means free. update() reads the hero's recorded
// level to find the reward and price, and runs again when the hero changes, because his ingots
// decide which claims are greyed. A claim sends the multiple to the server and closes the dialog
// without waiting for an answer.
struct Offer {
  const char* caption;
  const char* price;  // the column with the price
};
constexpr Offer offers[] = {{"单倍领取", nullptr}, {"两倍领取", "双倍消耗元宝"}, {"三倍领取", "三倍消耗元宝"}};

class MoLongLing_MissionReward : public NpcQuestion {
 public:
  explicit MoLongLing_MissionReward(const Role& npc) : NpcQuestion("跨服远征3") {
    onTap("close", Sound::close, [this] { close(); });
    for (int times = 1; times <= 3; ++times) {
      write(nth("caption", times), offers[times - 1].caption);
      // npc is captured by value, because the role passed to the constructor may be a temporary
      // that is gone when the player taps.
      onTap(nth("claim", times), [this, npc, times] {
        send_msg_9_43(npc, times);
        close();
      });
    }
    listen(ridgeChanged, [this] {  // ring quests begin anew at midnight
      constexpr int reached = 2;
      if (g_GetMoLongLing_MissionData().bStatus == reached) update();
      else close();
    });
    listen(heroChanged, [this] { update(); });
    update();
  }

  void update() override {
    const TableRow ring = mydb_kuafu_huanshirenwu_tbl[g_GetMoLongLing_MissionData().dwRecordedLevel];
    std::vector<Reward> rewards;
    if (ring["经验奖励"]) rewards.push_back({GRT_EXP, ring["经验奖励"].number()});
    // Each offer has one slot for an item, so only the last entry is shown; an empty list adds
    // nothing.
    if (const std::vector<Reward> items = readRewards(ring["道具奖励"]); !items.empty()) rewards.push_back(items.back());

    for (int times = 1; times <= 3; ++times) {
      const char* const price = offers[times - 1].price;
      // Each offer starts from a fresh copy. A count of 1 thus becomes 1, 2 and 3; multiplying the
      // shared list would give 1, 2 and 6. A reward without a count is taken as 1.
      std::vector<Reward> all = rewards;
      for (Reward& reward : all) reward.count = reward.count.value_or(1) * times;
      g_InitItemCell(*this, {.slots = {nth("experience", times), nth("item", times)}}, all);
      const Cell cost = price ? ring[price] : Cell();
      const bool affordable = cost <= PlayerPool.getHero()->dwZhuGold;
      write(nth("price", times), price ? markup(22, affordable ? White : Red, cost + "元宝") : markup(22, Yellow, "免费"));
      grey(nth("claim", times), !affordable);
    }
  }
};

Slot<MoLongLing_MissionReward> dialog{[] { return dialog.open(Role()); }};

}  // namespace

NodeRef UI_MoLongLing_MissionReward(const Role& npc) { return dialog.open(npc); }
