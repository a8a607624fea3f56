// Activities that raise what something else brings, and lead there; or that have a single reward.
#include <algorithm>
#include <cmath>

#include "base/screen.h"
#include "screens/activities.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/shop.h"

namespace {

struct Way {
  int type;
  const char* caption;
  NodeRef (*open)();
};
constexpr Way ways[] = {{201, "前往充值", UI_payMain}, {202, "立即前往", UI_activityShow}};

class Announcement : public ActivityPage {
 public:
  Announcement() : ActivityPage("精彩活动37") {
    onTap(go, [this] { leave(way().open()); });
  }
  void draw(const ActivityDetailRecord& record) override {
    write(goText, way().caption);
    const std::vector<TableRow>& entries = entriesOf(record.subid);
    show({factor, text}, !entries.empty());
    if (entries.empty()) return;
    const int times = static_cast<int>(std::ceil(entries[0]["关键字3|key3"] / 1000));
    picture(factor, "res/UIEditor/Ostrel/jingcaihuodong2/hd" + std::to_string(times) + ".png");
    write(text, entries[0]["文字1|text1"]);
  }

 private:
  const Way& way() const {
    return *std::ranges::find(ways, record().pageType(), &Way::type);
  }
  static constexpr int factor = 2, text = 3, go = 4, goText = 5;
};

class DoubleReward : public ActivityPage {
 public:
  DoubleReward() : ActivityPage("精彩活动20") {
    onTap(claimButton, [this] { claim(cells()[0]); });
  }
  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> offers = cells();
    show({all}, !offers.empty());
    if (offers.empty()) return;
    const ActivityCellRecord& offer = offers[0];
    const std::vector<Reward> rewards = rewardsOf(offer);
    if (!rewards.empty()) iconIn(widget(item), 1.5f).setItemData(rewards[0].itemId, rewards[0].count);
    write(limit, offer.row()["次数限制|limitNum"]);
    write(tip, offer.row()["文字1|text1"]);
    grey(claimButton, offer.get || !offer.can);
  }

 private:
  static constexpr int all = 1, item = 2, tip = 3, claimButton = 4, limit = 5;
};

HostedPage<Announcement> announcement{{201, 202}};
HostedPage<DoubleReward> doubleReward{{203, 204, 205}};

}  // namespace
