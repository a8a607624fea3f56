// Gifts that the members of a guild share with each other.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "state/donations.h"
#include "world/roles.h"

namespace {

class ShareLine : public RewardLine {
 public:
  ShareLine() : RewardLine(6) {}
  // The base class draws the line first, then this adds the number of claims left to the button's
  // words.
  void draw(const ActivityCellRecord& cell) override {
    RewardLine::draw(cell);
    // With 3 claims left the button reads "领 取(3)"; at zero or below the brackets are left out.
    const int left = cell.timesLeft();
    caption(left > 0 ? "领 取(" + std::to_string(left) + ")" : "领 取", "已领取");
  }
};

class Activity_Operate2_Share2 : public ActivityPage {
 public:
  Activity_Operate2_Share2() : ActivityPage("精彩活动34") {
    widget<List>("offers")->showBar(false);
    // ClanID 0 means that the hero has no guild, and then the button is hidden.
    showIf(PlayerPool.getHero()->ClanID != 0, "record");
    onTap("record", [this] { send_msg_6_92(record().subid); });
  }
  void draw(const ActivityDetailRecord&) override { list("offers").renew<ShareLine>(cells(), {.gap = 8}); }
};

HostedPage<Activity_Operate2_Share2> page{{PageType::donations}};

}  // namespace
