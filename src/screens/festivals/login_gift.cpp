#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"

namespace {

class LoginGift : public ActivityPage {
 public:
  LoginGift() : ActivityPage("精彩活动25") {
    onTap(claimButton, [this] { claim(cells()[0]); });
  }
  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> gifts = cells();
    show({all}, !gifts.empty());
    if (gifts.empty()) return;
    g_InitItemCell(*this, {.slots = {11, 12, 13, 14}, .scale = 1.2f}, rewardsOf(gifts[0]));
    showClaim(*this, {claimButton, stamp, dot}, gifts[0]);
  }

 private:
  static constexpr int all = 1, claimButton = 2, stamp = 3, dot = 4;
};

HostedPage<LoginGift> page{{PageType::loginGift}};

}  // namespace
