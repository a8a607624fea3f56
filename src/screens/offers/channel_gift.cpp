// A gift for the players of one channel, once a day.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"

namespace {

class Activity_KELO_LoginRwd : public ActivityPage {
 public:
  Activity_KELO_LoginRwd() : ActivityPage("KELO专属福利1") {
    onTap(claiming, [this] { claim(cells()[0]); });
  }
  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> gifts = cells();
    show({all}, !gifts.empty());
    if (gifts.empty()) return;
    g_InitItemCell(*this, {.slots = {11, 12, 13, 14, 15}, .scale = 1.2f}, rewardsOf(gifts[0]));
    showClaim(*this, {claiming, stamp, dot}, gifts[0]);
  }

 private:
  static constexpr int all = 1, claiming = 2, stamp = 3, dot = 4;
};

HostedPage<Activity_KELO_LoginRwd> page{{PageType::channelLogin}, {ActivityMenu::KELOWelfare}};

}  // namespace
