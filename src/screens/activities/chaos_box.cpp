// Gives a box each time the hero has recharged a certain number of ingots. The first boxes of a day contain an extra item.
#include "base/globals.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/slots.h"
#include "state/items.h"

namespace {

class ChaosBox : public ActivityPage {
 public:
  ChaosBox() : ActivityPage("特惠活动16") {
    onTap("claim", [this] {
      constexpr int roomNeeded = 3;
      if (PackageInfo.getOpenGridNum(PackageType::Bag) - PackageInfo.getBagUsedGridNum() < roomNeeded)
        return PushMsg("背包空间不足，请清理背包");
      claim(cells()[0]);
    });
    onTap("rules", [] { PushUI(UI_CommonTipBox3("\n\n\n具体道具产出概率请前往官网查看！")); });
  }

  void draw(const ActivityDetailRecord& record) override {
    const std::vector<ActivityCellRecord> offers = cells();
    show({"all"}, !offers.empty());
    if (offers.empty()) return;
    const ActivityCellRecord& offer = offers[0];
    const bool carnival = menuOf(record.subid) == ActivityMenu::Carnival_Open;
    const Cell extraPerDay = globalValue(carnival ? Global::chaosBoxExtrasInCarnival : Global::chaosBoxExtras);
    write("extras", markup(30, COLOR_RICH::Yellow, extraPerDay));
    write("step", markup(30, COLOR_RICH::Yellow, offer.row()["关键字1|key1"]));
    write("today", markup(20, COLOR_RICH::White, "当日已累计领取：" + std::to_string(offer.nAwardedTime)));
    std::vector<Reward> rewards = rewardsOf(offer);
    if (offer.nAwardedTime < extraPerDay)
      rewards.push_back({globalValue(Global::chaosBoxExtraItem), globalValue(Global::chaosBoxExtraCount).number()});
    g_InitItemCell(*this, {.slots = inRow("item", 3)}, rewards);
    g_InitItemCell(*this, {.slots = inRow("inside", 5), .scale = 0.7f}, readRewards(offer.row()["文字1|text1"], ":"));
    // `get` only means that the hero has claimed one before; there may be another one.
    showIf(offer.can || !offer.get, "claim");
    showIf(offer.can, "dot");
    grey("claim", !offer.can);
  }
};

HostedPage<ChaosBox> page{{PageType::chaosBox}};

}  // namespace
