// Shows the contents of the bags that bosses drop at New Year.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"

namespace {

class LuckyBag : public ActivityPage {
 public:
  LuckyBag() : ActivityPage("新春活动8") {}

  void draw(const ActivityDetailRecord& record) override {
    const std::vector<TableRow>& entries = entriesOf(record.subid);
    // Only the first entry describes the bag. An activity without entries gives an empty row.
    const TableRow bag = entries.empty() ? TableRow() : entries[0];
    const Cell inside = bag["文字2|text2"];
    // The cell is tested before it is parsed, so a missing text leads to an empty list for the
    // five slots.
    g_InitItemCell(*this, {.slots = {Tag("slot1"), Tag("slot2"), Tag("slot3"), Tag("slot4"), Tag("slot5")}},
                   inside ? readRewards(inside, ":") : std::vector<Reward>());
  }
};

HostedPage<LuckyBag> page{{PageType::luckyBag}, {}, {.left = countDownToZero}};

}  // namespace
