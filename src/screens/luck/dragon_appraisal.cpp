// Appraisals give prizes and luck, and further rewards for their total number.
#include <algorithm>

#include "base/effects.h"
#include "base/screen.h"
#include "engine/image.h"
#include "screens/dialogs.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "state/dragon_appraisal.h"
#include "state/per_sign_in.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, white18{18, White}, green{20, Green}, green18{18, Green};

constexpr int noAppraisalsLeft = 1550002, tiers = 5, showcasePlaces = 5;
enum PrizeKind { inShowcase = 1, forTotal };

struct Kind {
  Appraisal kind;
  int times;
  const char* price;  // column of the activity's first entry
  const char* caption;
};
// The index of an entry also selects its caption, price and button in the layout and its flag in
// atOnce, so these have to match in number and order.
constexpr Kind kinds[] = {{Appraisal::once, 1, "关键字1|key1", "鉴宝1次"}, {Appraisal::tenTimes, 10, "关键字2|key2", "鉴宝10次"}};
PerSignIn<bool> atOnce[std::size(kinds)];

// Keeps the order of the table, on which shareOfTiers() relies for the tiers.
std::vector<TableRow> prizesOf(PrizeKind kind) {
  std::vector<TableRow> rows;
  for (const TableRow row : mydb_xunlongjianbao_tbl)
    if (row["类型"] == kind) rows.push_back(row);
  return rows;
}
Reward itemOf(const TableRow& row) { return {row["物品ID"], row["数量"].number()}; }

// The constructor draws once what comes from the tables: the showcase and the tiers. update()
// writes what changes with the hero's counts, and draw() shows the exchange, which is the second
// of the activity's cells. Both may run again at any change, so they set each state anew instead
// of adding to it.
class Activity_HuntDragon : public LoneActivity {
 public:
  Activity_HuntDragon()
      : LoneActivity("寻龙鉴宝", {.pageType = PageType::appraisal,
                                  .menu = ActivityMenu::HuntDragon,
                                  .closing = "close",
                                  .timeLeft = "time left",
                                  .caption = "活动剩余时间：",
                                  .news = "news",
                                  .ask = send_msg_2_203,
                                  .follows = Means::all}),
        tierRows(prizesOf(forTotal)) {
    // The layout has places for five tiers, and the later loops use a row's index to name its
    // widgets.
    tierRows.resize(std::min<std::size_t>(tierRows.size(), tiers));
    showPrizes();
    showTiers();
    for (int i = 0; i < std::ssize(kinds); ++i) {
      write(nth("caption", i), kinds[i].caption);
      onTap(nth("appraise", i), [this, i] { appraise(i); });
    }
    onTap("rules", [this] { PushUI(UI_ActivityPumpkin_Explain(mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"])); });
    onTap("exchange", [this] {
      // The cells may not be there yet, so the second one is read only after the count has been
      // checked, as in draw().
      if (cells().size() > 1) claim(cells()[1]);
    });
    hide({"exchange dot"});
    grey("exchange");  // until the server has told the hero's progress
    listen(huntDragonChanged, [this] { update(); });
    listen(appraised, [](const std::vector<AppraisedPrize>& prizes) { showGains(prizes); });
    update();
  }

  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> all = cells();
    if (all.size() < 2) return;
    const ActivityCellRecord& offer = all[1];
    g_InitItemCell(*this, {.slots = {Tag("exchange price")}, .scale = 0.7f}, readRewards(offer.row()["所需物品|needItem"], ":"));
    g_InitItemCell(*this, {.slots = inRow("reward", 2), .scale = 0.7f}, readRewards(offer.row()[g_GetActivtySearchTitle()], ":"));
    showIf(offer.can && !offer.get, "exchange dot");
    // The exact opposite of the condition for the dot, so the dot is shown just when the button
    // isn't grey.
    grey("exchange", !offer.can || offer.get);
  }

  void update() override {
    LoneActivity::update();
    const HuntDragonInfo& now = *g_HuntDragon_Info;
    const TableRow values = valuesOf(mainId);
    for (int i = 0; i < std::ssize(kinds); ++i) write(nth("price", i), values[kinds[i].price]);
    write("per chance", values["次数限制|limitNum"]);
    write("chances", markup(22, White, "可鉴宝次数：") + markup(22, Green, now.nPlayTime));
    // At least 1, since the luck is divided by it below.
    const int mostLuck = std::max(1, int(values["关键字3|key3"]));
    write("luck", std::to_string(now.nLuck) + "/" + std::to_string(mostLuck));
    const Ref<Image> luckFill = widget<Image>("luck progress fill");
    // A luck of 30 out of 120 shows a quarter of the picture. The cast keeps the division from
    // dropping the fraction, and the clamp holds the bar at full if the luck exceeds the maximum.
    luckFill->showLeft(luckFill->size().width * std::clamp(static_cast<float>(now.nLuck) / mostLuck, 0.f, 1.f));
    write("total", std::to_string(now.nTotalTime));
    const Ref<Image> totalFill = widget<Image>("total progress");
    totalFill->showPart({0, 0, totalFill->size().width, totalFill->size().height * shareOfTiers(now.nTotalTime)});
    // A tier is marked when accumAward contains the key of its table row, not when the total
    // reaches its number.
    for (int i = 0; i < std::ssize(tierRows); ++i) showIf(now.accumAward.contains(tierRows[i].key()), nth("tier mark", i));
  }

 private:
  void showPrizes() const {
    const auto shine = [this](Tag slot) {
      const Held<Node> glow = load_Ani2D("Effect_Action/45061", -1);
      glow->setPosition(widget(slot)->centre());
      glow->setScale(1.25f);
      widget(slot)->add(glow, 1);
    };
    std::vector<TableRow> prizes = prizesOf(inShowcase);
    // Sorting comes before the cut to five places, so the prizes with the lowest numbers are kept.
    // Prizes with equal numbers stay in the table's order.
    std::ranges::stable_sort(prizes, {}, [](const TableRow& row) { return int(row["展示顺序"]); });
    prizes.resize(std::min<std::size_t>(prizes.size(), showcasePlaces));
    std::vector<Reward> shown;
    for (const TableRow& prize : prizes) {
      shown.push_back(itemOf(prize));
      // Looks only at the prizes left after the cut. If several of them are marked as lucky, the
      // last one is shown.
      if (prize["是否幸运奖励"] == 1) iconIn(widget("lucky prize")).setItemData(prize["物品ID"], prize["数量"].number());
    }
    g_InitItemCell(*this, {.slots = inRow("showcase1", showcasePlaces)}, shown);
    shine("showcase1");
    shine("lucky prize");
    // The icon of the great prize; a tap on it shows the item.
    if (const int great = valuesOf(mainId)["文字1|text1"]) iconIn(widget("great prize"), 1.5f).setItemData(great);
  }

  void showTiers() const {
    // Runs over the places rather than the rows, so places without a tier are hidden.
    for (int i = 0; i < tiers; ++i) {
      const bool there = i < std::ssize(tierRows);
      show({nth("tier", i), nth("tier text", i)}, there);
      // The marks stay hidden until update() compares the tiers with accumAward.
      hide({nth("tier mark", i)});
      if (!there) continue;
      const Reward item = itemOf(tierRows[i]);
      iconIn(widget(nth("tier", i)), 0.7f).setItemData(item.itemId, item.count);
      write(nth("tier text", i), white18("累计鉴宝") + green18(tierRows[i]["点数"] + "次") + white18("可获得"));
    }
  }

  // Returns the share of the bar to fill. All tiers have equal parts of it, however many appraisals they need.
  float shareOfTiers(int made) const {
    // With tiers at 10, 30, 60, 100 and 200, a total of 45 is halfway from 30 to 60: two full
    // parts and a half, so (2 + 0.5) / 5 = 0.5 of the bar. The numbers must rise from row to row,
    // since the search ends at the first tier that isn't exceeded.
    int before = 0;
    for (int i = 0; i < std::ssize(tierRows); ++i) {
      const int wanted = tierRows[i]["点数"];
      if (wanted >= made) {
        // The divisor can only be 0 if the first tier needs no appraisals at all; 1 takes its
        // place then.
        const float way = static_cast<float>(made - before) / static_cast<float>(std::max(wanted - before, 1));
        return std::clamp((static_cast<float>(i) + way) / tiers, 0.f, 1.f);
      }
      before = wanted;
    }
    return 1;
  }

  void appraise(int which) const {
    const Kind& kind = kinds[which];
    // Checked before the question, so the player isn't asked to confirm something that he has no
    // chances left for: with 9 chances, ten appraisals end here with a message.
    if (g_HuntDragon_Info->nPlayTime < kind.times) return PushMsg(noAppraisalsLeft);
    // Each kind has its own flag, so agreeing to single appraisals for good doesn't also agree to
    // the price of ten.
    askUnless(atOnce[which],
              white("是否消耗") + green(valuesOf(mainId)[kind.price]) + white("元宝和") + green(kind.times) +
                  white("次鉴宝机会进行鉴宝？"),
              [kind] { send_msg_2_204(kind.kind); });
  }

  static void showGains(const std::vector<AppraisedPrize>& prizes) {
    constexpr int luckyMark = 2;
    std::vector<RewardItem> items;
    for (const AppraisedPrize& prize : prizes)
      items.push_back({prize.item, prize.count, prize.lucky ? std::optional(luckyMark) : std::nullopt});
    PushUI_RewardCommonTips(items, {.title = "恭喜获得"});
  }

  std::vector<TableRow> tierRows;
};

// Tells whether the activity's icon gets a dot. The result is empty, rather than false, while no
// record of the activity is there to judge by.
std::optional<bool> waits() {
  // Chances that are left settle it without the record, so this works before the activity's
  // details have arrived.
  if (g_HuntDragon_Info->nPlayTime > 0) return true;
  const ActivityDetailRecord* const record = ActivityInfo->latest(runningActivity(PageType::appraisal, ActivityMenu::HuntDragon));
  if (!record) return {};
  const std::vector<ActivityCellRecord> all = g_OprateCellData(*record);
  // The same condition as for the dot on the exchange button in draw(); if one changes, the other
  // must follow, or the icon would point to nothing on the page.
  return all.size() > 1 && all[1].can && !all[1].get;  // the second entry is the exchange
}

Slot<Activity_HuntDragon> page;
const ActivityIcon icon{ActivityMenu::HuntDragon, HudIcon::dragonAppraisal, [] { return page.open(); }};
const ActivityDot dot{ActivityMenu::HuntDragon, waits};

}  // namespace
