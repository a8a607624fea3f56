/*
 * Hosts a daily gift page whose whole behaviour comes from DailyGift.
 */
#include "base/screen.h"
#include "screens/kit/daily_gift.h"

namespace {

class LoginGift : public DailyGift {
 public:
  LoginGift() : DailyGift("精彩活动25", 4) {}
};

HostedPage<LoginGift> page{{PageType::loginGift}};

}  // namespace
