// Lists what guild members have shared with their guild in an activity.
#include "base/request_end.h"
#include "base/screen.h"
#include "state/activities.h"
#include "state/donations.h"
#include "state/items.h"

namespace {

struct Gift {
  std::string giver;
  int item;
};

class GiftRow : public Row<Gift> {
 public:
  GiftRow() : Row("精彩活动35.5") {}
  void draw(const Gift& gift) override {
    write("giver", markup(20, COLOR_RICH::White, plainText(gift.giver)));
    // The name isn't cut, because two names may differ only at the end.
    write("gift", markup(20, itemColour(gift.item), mydb_item_base_tbl[gift.item]["物品名称|szName"]));
  }
};

class DonationMain : public Page {
 public:
  DonationMain(int mainId, const std::vector<Donation>& donations) : Page("精彩活动35") {
    onTap("close", Sound::close, [this] { close(); });
    const std::vector<TableRow>& offers = entriesOf(mainId);
    std::vector<Gift> gifts;
    // A donation names its offer by the position in the activity's entries. Donations without a
    // name or with a position outside the entries are skipped. The item is the first field of the
    // reward text: "1001:5" gives 1001.
    for (const auto& [name, offer] : donations)
      if (!name.empty() && offer >= 0 && offer < std::ssize(offers))
        gifts.push_back({name, Split(offers[offer][g_GetActivtySearchTitle()], ":")[0]});
    // Must stand before the next statement, which moves the gifts away.
    showIf(gifts.empty(), "empty");
    list("gifts").show<GiftRow>(std::move(gifts), {.gap = 4});
  }
};

// The function given to the slot opens the page with two sample donations.
Slot<DonationMain> records{[] { return records.open(540, std::vector<Donation>{{"沐晚晴", 0}, {"顾长风", 1}}); }};

// The page isn't opened by a button here but by the arrival of the list, unless `isLate` reports
// that it came too late.
const Listening told = donationsTold.listen([](int mainId, const std::vector<Donation>& donations) {
  if (!isLate()) PushUI(records.open(mainId, donations));
});

}  // namespace
