// Boxes that open for everybody when all players of the server have recharged enough, and rewards for what the hero recharges
// today.
#include <algorithm>
#include <ranges>

#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/slots.h"

namespace {

using PageType::serverWealth, PageType::dailyWealth;
constexpr int boxes = 5, tiers = 3;

// Combines two activities on one page: `serverWealth` fills the boxes and the bar, `dailyWealth`
// the tiers below. Either may have no cells, so each half is drawn and hidden on its own.
class AllWealth : public ActivityPage {
 public:
  AllWealth() : ActivityPage("精彩活动38") {
    for (int i = 0; i < boxes; ++i) onTap(nth("box", i), [this, i] { look(i); });
    for (int i = 0; i < tiers; ++i)
      onTap(nth("claim", i), [this, i] {
        // `today` may hold fewer offers than there are buttons. The tap claims the offer that was
        // drawn, without working out the day again.
        if (i < std::ssize(today)) claim(today[i]);
      });
    onTap("rules", [this] {
      // The loop returns in its first round: it opens the text of the first cell's activity, and
      // does nothing if there are no cells.
      for (const ActivityCellRecord& box : cells(serverWealth))
        return PushUI(UI_ActivityPumpkin_Explain(mydb_huodongzhu_tbl[box.mainid]["活动内容描述|text1"]));
    });
  }

  void draw(const ActivityDetailRecord&) override {
    drawBoxes();
    drawTiers();
    const std::vector<ActivityCellRecord> wealth = cells(serverWealth);  // its description contains the rules
    if (!today.empty()) introduce(today[0].mainid, wealth.empty() ? 0 : wealth[0].mainid);
  }

 private:
  void drawBoxes() const {
    const std::vector<ActivityCellRecord> offers = cells(serverWealth);
    show({"boxes", "rules"}, !offers.empty());  // the two activities may run at different times
    if (offers.empty()) return;
    // The server's total is read from the last offer, the hero's own recharge below from the
    // first.
    const std::int64_t total = offers.back().oavalue;
    const bool recharged = offers[0].dbindexvalue > 0;
    write("status", recharged ? markup(20, COLOR_RICH::Green, "已充值，如本服财富达标可免费领取")
                              : markup(20, COLOR_RICH::Red, "活动期间未充值，不可领取本服财富"));
    write("total", markup(22, COLOR_RICH::White, std::to_string(total) + "元宝"), Align::right);
    // Each box takes a fifth of the bar, whatever it asks for.
    double filled = 0, below = 0;
    // `filled` counts boxes, not ingots. With goals of 100 and 300 and a total of 200, the first
    // box adds 1 and the second (200 - 100) / (300 - 100) = 0.5, so 1.5 of 5 parts are filled,
    // which is 30% of the bar's width.
    for (int i = 0; i < boxes; ++i) {
      const NodeRef place = widget(nth("place", i));
      const bool there = i < std::ssize(offers);
      place->setVisible(there);
      if (!there) continue;
      const ActivityCellRecord& offer = offers[i];
      const double goal = offer.row()["关键字1|key1"].number();
      // A goal that isn't above the one before adds nothing, which also avoids a division by zero.
      // The clamp keeps boxes beyond the total at 0 and passed ones at 1.
      if (goal > below) filled += std::clamp((static_cast<double>(total) - below) / (goal - below), 0., 1.);
      below = goal;
      widget(nth("box", i))->setLook(offer.can && !offer.get ? Look::plain : Look::grey);
      place->find("dot")->setVisible(offer.can && !offer.get);
      place->find("stamp")->setVisible(offer.get);
      write(nth("goal", i), markup(20, COLOR_RICH::Yellow, goal));
    }
    const Ref<Image> fill = widget<Image>("total bar fill");
    fill->showLeft(fill->size().width * static_cast<float>(filled) / boxes);
  }

  // Reads the cells afresh, so that the dialog opened by `look` gets the present state and not the
  // one at the time of the tap.
  bool waits(int box) const {
    const std::vector<ActivityCellRecord> offers = cells(serverWealth);
    return box < std::ssize(offers) && offers[box].can && !offers[box].get;
  }

  void look(int box) const {
    const std::vector<ActivityCellRecord> offers = cells(serverWealth);
    if (box >= std::ssize(offers)) return;
    const ActivityCellRecord& offer = offers[box];
    // The claim takes its own copy of the offer, because `offers` ends with this function while
    // the dialog stays open.
    const NodeRef rewards = UI_Common_GetRewardTips(
        "当前服充值达到" + offer.row()["关键字1|key1"] + "元宝即可领取以下奖励", offer.row()[g_GetActivtySearchTitle()],
        [this, box] { return waits(box); }, [offer] { claim(offer); });
    if (!rewards) return;
    rewards->find<Label>("claim text")->write("领取奖励");
    PushUI(rewards);
  }
  // The dialog's condition calls `waits` on this page, so the dialog must not outlive it.
  void closed() override { CloseUI_Common_GetRewardTips(); }

  std::vector<ActivityCellRecord> tiersOfToday() const {
    std::vector<ActivityCellRecord> offers = cells(dailyWealth);
    constexpr std::int64_t day = 24 * 60 * 60;
    // Days count from 1: 30 hours after the start, 108000 / 86400 gives 1, plus 1 is day 2. The
    // offers before the first one of that day are dropped, and at most three of the rest are kept,
    // so the table must list the offers in the order of their days.
    const auto first = std::ranges::find_if(offers, [](const ActivityCellRecord& offer) {
      return (server.time() - offer.begintime) / day + 1 == offer.row()["关键字4|key4"];
    });
    if (first != offers.end()) offers.erase(offers.begin(), first);
    if (offers.size() > tiers) offers.resize(tiers);
    return offers;
  }

  void drawTiers() {
    // Must come first, as the rest of this function, `draw` and the claim buttons read `today`.
    today = tiersOfToday();
    showIf(!today.empty(), "recharged");
    write("recharged", markup(20, COLOR_RICH::White, "今日已累计充值元宝:") +
                           markup(20, COLOR_RICH::Yellow, today.empty() ? 0. : static_cast<double>(today[0].dbindexvalue)));
    for (int i = 0; i < tiers; ++i) {
      const bool there = i < std::ssize(today);
      showIf(there, nth("tier", i));
      if (!there) continue;
      write(nth("tier goal", i), markup(22, COLOR_RICH::White, today[i].row()["关键字1|key1"] + "元宝"));
      showClaim(*this, {nth("claim", i), nth("claimed", i), nth("claim dot", i)}, today[i]);
      // The item slots are numbered through all tiers, five for each: tier 1 has slots 5 to 9.
      g_InitItemCell(*this, {.slots = inRow(nth("item", 5 * i), 5), .scale = 0.7f}, rewardsOf(today[i]));
    }
  }

  std::vector<ActivityCellRecord> today;  // the offers on the screen, which may be those of yesterday
};

HostedPage<AllWealth> page{{serverWealth, dailyWealth}};

}  // namespace
