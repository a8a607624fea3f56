#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/slots.h"

namespace {

class LoginGift : public ActivityPage {
 public:
  LoginGift() : ActivityPage("精彩活动25") {
    onTap("claim", [this] { claim(cells()[0]); });
  }
  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> gifts = cells();
    show({"gift"}, !gifts.empty());
    if (gifts.empty()) return;
    g_InitItemCell(*this, {.slots = inRow("slot1", 4), .scale = 1.2f}, rewardsOf(gifts[0]));
    showClaim(*this, {}, gifts[0]);
  }
};

HostedPage<LoginGift> page{{PageType::loginGift}};

}  // namespace
