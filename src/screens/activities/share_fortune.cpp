// Members of a guild share what an activity gives them. Its record tells who has given what.
#include "base/roles.h"
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "state/donations.h"
#include "state/items.h"

namespace {

class ShareLine : public RewardLine {
 public:
  ShareLine() : RewardLine(6) {}
  void draw(const ActivityCellRecord& cell) override {
    RewardLine::draw(cell);
    const int left = cell.row()["次数限制|limitNum"] - cell.nAwardedTime;
    caption(left > 0 ? "领 取(" + std::to_string(left) + ")" : "领 取", "已领取");
  }
};

class Activity_Operate2_Share2 : public ActivityPage {
 public:
  Activity_Operate2_Share2() : ActivityPage("精彩活动34") {
    showIf(PlayerPool.getHero()->ClanID != 0, donationRecord);
    onTap(donationRecord, [this] { send_msg_6_92(record().subid); });
  }
  void draw(const ActivityDetailRecord&) override { list(2).renew<ShareLine>(cells(), {.gap = 8}); }

 private:
  static constexpr int donationRecord = 3;
};

HostedPage<Activity_Operate2_Share2> page{{PageType::donations}};

struct Gift {
  std::string giver;
  int item;
};

class GiftRow : public Row<Gift> {
 public:
  GiftRow() : Row("精彩活动35.5") {}
  void draw(const Gift& gift) override {
    write(1, markup(20, COLOR_RICH::White, plainText(gift.giver)));
    write(2, markup(20, itemColour(gift.item), itemName(gift.item)));
  }
};

class DonationMain : public Page {
 public:
  DonationMain(int mainId, const std::vector<Donation>& donations) : Page("精彩活动35") {
    onTap(1, [this] { close(); });
    const std::vector<TableRow>& offers = entriesOf(mainId);
    std::vector<Gift> gifts;
    for (const auto& [name, offer] : donations)
      if (!name.empty() && offer >= 0 && offer < std::ssize(offers))
        gifts.push_back({name, Split(offers[offer][g_GetActivtySearchTitle()], ":")[0]});
    showIf(gifts.empty(), 3);
    list(2).show<GiftRow>(std::move(gifts), {.gap = 4});
  }
};

Slot<DonationMain> records{[] { return records.open(540, std::vector<Donation>{{"沐晚晴", 0}, {"顾长风", 1}}); }};

const Listening told = donationsTold.listen(
    [](int mainId, const std::vector<Donation>& donations) { PushUI(records.open(mainId, donations)); });

}  // namespace
