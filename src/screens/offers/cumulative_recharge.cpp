// Rewards in tiers for all that the player recharges during the activity.
#include <algorithm>
#include <utility>

#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/glow.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/slots.h"
#include "screens/shop.h"
#include "world/roles.h"

namespace {

// The choice is kept as a flag on the tier, so it vanishes when the list is rebuilt and draw must
// read it before that.
struct Tier {
  ActivityCellRecord cell;
  bool chosen = false;
};

class TierLine : public Row<Tier> {
 public:
  // The row hands back the id of its cell and not its position, so a tap still finds the right
  // tier after sorting has moved the rows.
  explicit TierLine(std::function<void(int)> choose) : Row("竞猜活动8.5") {
    onTap("choose", [this, choose] { choose(entry().cell.id); });
  }
  void draw(const Tier& tier) override {
    widget<Image>("choose")->wear(tier.chosen ? "row.on" : "row.off");
    write("tier", markup(20, COLOR_RICH::PaleGold, tier.cell.row()["文字1|text1"]));
    showIf(tier.cell.can && !tier.cell.get, "dot");
    showIf(tier.cell.get, "stamp");
  }
};

// Shows the tiers on the left, and the rewards of the chosen one beside them.
class Activity_HeapRecharge_2 : public LoneActivity {
 public:
  Activity_HeapRecharge_2()
      : LoneActivity("累计充值UI", {.pageType = PageType::cumulativeRecharge,
                                    .menu = ActivityMenu::HeapCharge,
                                    .closing = Tag("close"),
                                    .sound = Sound::none,
                                    .follows = Means::ingots}) {
    onTap("recharge", [this] { leave(UI_payMain()); });
    // Without tiers nothing is chosen, and then a tap does nothing.
    onTap("claim", [this] {
      if (const Tier* tier = chosen()) claim(tier->cell);
    });
    // The details stay hidden until choose fills them, so a page that opens without tiers shows no
    // blank details.
    hide({"details"});
    // The three moves add up to zero (10 - 20 + 10), so the picture is back at its starting place
    // after each round of two seconds and doesn't drift.
    widget("showcase")
        ->run(repeated(sequence({moveBy(0.5f, {0, 10}).ease(Ease::sineInOut), moveBy(1, {0, -20}).ease(Ease::sineInOut),
                                 moveBy(0.5f, {0, 10}).ease(Ease::sineInOut)}),
                       forEver));
    every(1, [this] { tellTime(); });
  }

  // Lists tiers that haven't been claimed first. The chosen tier stays chosen until the player has claimed it.
  void draw(const ActivityDetailRecord&) override {
    const Tier* const before = chosen();
    // Copies the cell, because the pointer from chosen leads into the vector that is cleared next.
    const ActivityCellRecord looksAt = before ? before->cell : ActivityCellRecord();
    tiers.clear();
    for (const ActivityCellRecord& cell : cells()) tiers.push_back({cell});
    // False sorts before true, so an unclaimed tier with subId 3 comes before a claimed one with
    // subId 1. Within each group the subId decides.
    std::ranges::stable_sort(tiers, {},
                             [](const Tier& tier) { return std::pair(tier.cell.get, int(tier.cell.row()["子条目|subId"])); });
    // Compares the claimed state as well as the id. When the chosen tier has just been claimed,
    // its state differs from the copy, so the page moves on to the first tier and scrolls back to
    // the start.
    const bool stays =
        std::ranges::any_of(tiers, [&](const Tier& tier) { return tier.cell.id == looksAt.id && tier.cell.get == looksAt.get; });
    if (!tiers.empty()) choose(stays ? looksAt.id : tiers[0].cell.id);
    if (!stays) list("tiers")->toStart();
    tellTime();
  }

 private:
  const Tier* chosen() const {
    const auto found = std::ranges::find_if(tiers, &Tier::chosen);
    return found == tiers.end() ? nullptr : &*found;
  }

  // The id must belong to a listed tier, because the result of chosen is used below without a
  // check. Both callers keep to this: draw takes the id from the tiers, and a row passes that of
  // its own cell. Each call renews the rows, since they draw the chosen flag.
  void choose(int id) {
    for (Tier& tier : tiers) tier.chosen = tier.cell.id == id;
    list("tiers").renew<TierLine>(tiers, {.gap = 5}, std::function([this](int one) { choose(one); }));
    const ActivityCellRecord& cell = chosen()->cell;
    const TableRow row = cell.row();
    show({"details"});
    write("treasure", row["文字2|text2"]);
    // With 1000 needed and 300 recharged, 700 are missing. Having recharged 1200 gives 0 and not a
    // negative number.
    const std::int64_t missing = std::max<std::int64_t>(std::int64_t(row["关键字1|key1"]) - cell.dbindexvalue, 0);
    write("progress", markup(20, COLOR_RICH::White, "已充值：" + std::to_string(cell.dbindexvalue) + "元宝\n还需要充值") +
                          markup(20, COLOR_RICH::Red, std::to_string(missing) + "元宝"));
    constexpr char folder[] = "res/UIEditor/Ostrel/jingcaihuodong/";
    picture("title art", folder + row["功能展示|Function"] + ".png");
    // Three names mean one picture for each job, so the hero's job must then be from 0 to 2. With
    // another number of names the first is used.
    const Pieces looks = Split(row["关键字2|key2"], "|");
    picture("showcase", folder + looks[looks.size() == 3 ? PlayerPool.getHero()->job : 0] + ".png");
    g_InitItemCell(*this, {.slots = inRow("slot1", 4), .scale = 0.8f}, rewardsOf(cell));
    iconIn(widget("slot1"));  // the main reward is larger
    showGlow(widget("slot1"), 45065);
    showClaim(*this, {}, cell);
  }

  // The activity runs for a week, or for two on newer servers, whatever the server tells as its length.
  void tellTime() const {
    constexpr std::int64_t day = 24 * 60 * 60,
                           twoWeeksSince = 1'531'238'400;  // 2018-07-11 in the operator's time zone
    // The comparison is strict, so a server that opened exactly at that second still gets 7 days.
    const int days = g_getServerOpenTime() > twoWeeksSince ? 14 : 7;
    // Counts from the start of the activity: 2 days into a week, 5 days are left.
    const std::int64_t left = record().begintime + days * day - server.time();
    if (record().subid && left > 0)
      write("time", markup(20, COLOR_RICH::White, "活动倒计时：") +
                        markup(20, COLOR_RICH::Green, g_GetActivitFormatTime(static_cast<double>(left))));
  }

  // Kept in the order in which the rows are shown, so that the first element is the one to fall
  // back on.
  std::vector<Tier> tiers;
};

Slot<Activity_HeapRecharge_2> page;
const ActivityIcon icon{ActivityMenu::HeapCharge, HudIcon::cumulativeRecharge, [] { return page.open(); }};

}  // namespace
