#include "base/calendar.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/change.h"
#include "engine/sight.h"
#include "screens/kit/glow.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/scroll_arrows.h"
#include "screens/kit/slots.h"
#include "screens/offers.h"
#include "screens/shop.h"
#include "state/welfare.h"

namespace {

constexpr Ink green{20, COLOR_RICH::Green}, yellow{20, COLOR_RICH::Yellow};

const WelfareRecord& claims() { return (*WelfareInfo)[welfareType::dailyRecharge]; }

// Returns the date and the server's age. The rewards change with one of them: in the server's first week at the hour at which it
// opened, and later at midnight.
std::pair<int, int> dayNow() { return {today(), g_getOpenServerDays()}; }

struct Tier {
  TableRow row;
  int place;
  bool chosen = false;
};

class TierButton : public Row<Tier> {
 public:
  explicit TierButton(std::function<void(int)> choose) : Row("每日充值档位") {
    onTap("choose", [this, choose] { choose(index()); });
    addChosenLight(*widget("chosen"));
  }
  void draw(const Tier& tier) override {
    picture("choose", "res/UIEditor/Ostrel/meirichongzhi/" + tier.row["备用"] + ".jpg");
    showIf(tier.chosen, "chosen");
    showIf(claims().can(tier.place), "dot");
    showIf(claims().had(tier.place), "stamp");
  }
};

class DailyRechrage_2 : public Page {
 public:
  DailyRechrage_2() : Page("每日充值") {
    onTap("close", [this] { close(); });
    onTap("act", [this] { act(); });
    list("tiers")->showBar(false);
    showScrollArrows(*this, "tiers");
    listen(welfareChanged, [this] {
      if (offersDailyRecharge()) update();
      else close();
    });
    every(1, [this, day = dayNow()]() mutable {
      if (changeTo(day, dayNow())) update();  // the new day has other tiers
    });
    update();
  }

  void update() override {
    write("summary", yellow("今日已充值") + green(std::to_string(claims().value)) + yellow("元宝"));
    tiers.clear();
    for (const TableRow& row : todaysRecharges()) tiers.push_back({row, rechargePlace(row)});
    // Other welfare may have changed; then the chosen tier stays chosen.
    if (!changeTo(shown, claims()) && chosen < std::ssize(tiers)) return choose(chosen);
    choose(firstToShow());
    widget<List>("tiers")->toRow(chosen);
  }

 private:
  // Returns the first tier that can be claimed, or else the one after the last claimed tier.
  int firstToShow() const {
    const int count = static_cast<int>(tiers.size());
    for (int tier = 0; tier < count; ++tier)
      if (claims().can(tiers[tier].place)) return tier;
    for (int tier = count; tier > 0; --tier)
      if (claims().had(tiers[tier - 1].place)) return std::min(tier, count - 1);
    return 0;
  }

  void choose(int tier) {
    chosen = tier;
    for (int i = 0; i < std::ssize(tiers); ++i) tiers[i].chosen = i == chosen;
    list("tiers").renew<TierButton>(tiers, {.gap = 5}, std::function([this](int one) { choose(one); }));
    show({"act"}, !tiers.empty());
    if (tiers.empty()) return;
    const auto& [row, place, isChosen] = tiers[chosen];
    g_InitItemCell(*this, {.slots = inRow("slot1", 5)}, readRewards(rewardsForHero(row)));
    write("needed", row["需求元宝"]);
    const bool had = claims().had(place);
    const char* name = had ? "yilingqu" : claims().can(place) ? "lingjiang" : "mranniu";
    if (changeTo(offer, name)) restsAfterTap(*widget("act"));  // the button now does something else
    picture("act", "res/UIEditor/Ostrel/meirichongzhi/" + std::string(name) + ".jpg");
    grey("act", had);
  }

  void act() {
    if (claims().can(tiers[chosen].place)) return claimWelfare(tiers[chosen].row);
    PushUI(UI_payMain());
    close();
  }

  std::string_view offer;  // the picture on the button, which shows what a tap does
  WelfareRecord shown;
  std::vector<Tier> tiers;
  int chosen = 0;
};

Slot<DailyRechrage_2> popUp;

const IconDot dot{HudIcon::dailyRecharge, [] { return WelfareInfo->waiting(welfareType::dailyRecharge) > 0; }, welfareChanged};

}  // namespace

NodeRef UI_DailyRechrage_2() { return popUp.open(); }
