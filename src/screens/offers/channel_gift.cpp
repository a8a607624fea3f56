// A daily gift for players who have the game from a certain store.
#include "base/screen.h"
#include "screens/kit/daily_gift.h"

namespace {

class Activity_KELO_LoginRwd : public DailyGift {
 public:
  Activity_KELO_LoginRwd() : DailyGift("KELO专属福利1", 5) {}
};

HostedPage<Activity_KELO_LoginRwd> page{
    {PageType::channelLogin}, {ActivityMenu::KELOWelfare}, {.time = "", .words = "活动说明："}};

}  // namespace
