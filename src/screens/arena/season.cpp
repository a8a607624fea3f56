// The hero's tier of this season, and his highest tier ever.
#include "base/screen.h"
#include "screens/arena.h"
#include "screens/arena/pages.h"
#include "screens/arena/tier_badge.h"
#include "screens/kit/part.h"
#include "screens/kit/reward_box.h"
#include "state/contests.h"

namespace {

class OneVOne_Season : public Page {
 public:
  OneVOne_Season() : Page("跨服1V15") {
    onTap("back", [] { changeOneVOnePage(1); });
    addPart(widget("present tier"), present);
    addPart(widget("highest tier"), highest);
    listen(contestsChanged, [this] { update(); });  // a new season may begin
    update();
  }

  void update() override {
    present.draw(OneVOneInfo->nIndex);
    highest.draw(OneVOneInfo->nTopIndex);
  }

 private:
  TierBadge present, highest;
};

Slot<OneVOne_Season> page{[] { return openArenaPage(3); }};

class OneVOne_SeasonReward : public RewardBox {
 public:
  // The rewards are looked up by the number of the tier, not by a row of the ladder. Several rows,
  // one for each star, can share that number.
  explicit OneVOne_SeasonReward(int tier)
      : RewardBox({.text = "赛季结束即可领取段位奖励", .rewards = kuafujingji_table_index(tier)["赛季奖励"], .joiner = "-"},
                  claimSeasonReward),
        tier(tier) {
    listen(contestsChanged, [this] { update(); });
    update();
  }
  void update() override {
    // The button works only while a prize is waiting and last season's row belongs to this tier.
    // The row is turned into its tier number first, because `tier` is not a row.
    grey("claim", !OneVOneInfo->bPrize || mydb_kuafujingji_tbl[OneVOneInfo->nLastIndex]["段位编号"] != tier);
  }

 private:
  const int tier;
};
Slot<OneVOne_SeasonReward> reward{[] { return reward.open(1); }};

}  // namespace

NodeRef UI_OneVOne_Season() { return page.open(); }
void CloseUI_OneVOne_Season() { page.close(); }

// A tier that the table doesn't have gives an empty reference. This is checked before the window
// opens, since its constructor reads the rewards from that entry.
NodeRef UI_OneVOne_SeasonReward(int tier) { return kuafujingji_table_index(tier) ? reward.open(tier) : NodeRef(); }
