// A daily gift for players who have the game from a certain store.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/slots.h"

namespace {

class Activity_KELO_LoginRwd : public ActivityPage {
 public:
  Activity_KELO_LoginRwd() : ActivityPage("KELO专属福利1") {
    onTap("claim", [this] { claim(cells()[0]); });
  }
  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> gifts = cells();
    show({"gift"}, !gifts.empty());
    if (gifts.empty()) return;
    g_InitItemCell(*this, {.slots = inRow("slot1", 5), .scale = 1.2f}, rewardsOf(gifts[0]));
    showClaim(*this, {}, gifts[0]);
  }
};

HostedPage<Activity_KELO_LoginRwd> page{
    {PageType::channelLogin}, {ActivityMenu::KELOWelfare}, {.time = "", .words = "活动说明："}};

}  // namespace
