/*
 * Shows the first of the activity's cells as a row of rewards with its claim state; without cells
 * the gift is hidden and nothing more is drawn.
 */
#include "screens/kit/daily_gift.h"

#include "base/screen.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/slots.h"

DailyGift::DailyGift(const char* layout, int slots) : ActivityPage(layout), slots(slots) {
  onTap("claim", [this] { claim(cells()[0]); });
}

void DailyGift::draw(const ActivityDetailRecord&) {
  const std::vector<ActivityCellRecord> gifts = cells();
  show({"gift"}, !gifts.empty());
  if (gifts.empty()) return;
  g_InitItemCell(*this, {.slots = inRow("slot1", slots), .scale = 1.2f}, rewardsOf(gifts[0]));
  showClaim(*this, {}, gifts[0]);
}
