#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"

namespace {

class DiscountShop : public ActivityPage {
 public:
  DiscountShop() : ActivityPage("特惠活动1") {}
  void draw(const ActivityDetailRecord&) override {
    list(2).renew<OfferCard>(cells(), {.gap = 8, .perLine = 3});
  }
};

HostedPage<DiscountShop> page{{58, 65, 120}};

}  // namespace
