// Activities with a ranking and prizes for its places. The server sends the prizes automatically.
#include <algorithm>

#include "base/globals.h"
#include "base/screen.h"
#include "engine/log.h"
#include "screens/activities.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "state/function_gate.h"

namespace {

// Draws one page for several kinds of ranking activity: the condition for being listed, the hero's
// own standing and a PlaceLine for the prizes of each place. The page type steers nearly
// everything: `kinds` supplies the words of the condition, while the three hunt phases get phase
// buttons instead of a condition. Each draw also stores the record's rankvalue in `lastValue`,
// which g_Operate2GetCostValue() passes on to other screens. The "ranking" button leads to the
// full ranking through openActivityRanking().
constexpr Ink white{22, COLOR_RICH::White}, white20{20, COLOR_RICH::White}, green{22, COLOR_RICH::Green},
    green20{20, COLOR_RICH::Green}, paleGold{22, COLOR_RICH::PaleGold}, paleGold20{20, COLOR_RICH::PaleGold};

using namespace PageType;

// Relies on the phase types being numbered in one run, from huntPhase1 to huntPhase3, with no
// other type between them.
bool isPhase(int type) { return type >= huntPhase1 && type <= huntPhase3; }

// A kind of ranking: what counts, and in which unit. `recharge` is the global constant with the ingots that a player has to
// recharge to be listed; empty: recharging isn't required.
struct Kind {
  int type;
  const char* verb;
  const char* unit = "元宝";
  std::optional<Global> recharge = {};
};
// The hunt phases have no entry, as draw() writes no condition for them. Any other type added to
// the page at the end needs one, or its condition reads "--达到".
constexpr Kind kinds[] = {{spendRanking, "消费"},
                          {spendContest, "消费", "元宝", Global::rechargeForSpendingRanking},
                          {rechargeContest, "充值"},
                          {mergedSpendRanking, "消费"},
                          {treasureHuntRanking, "寻宝", "次", Global::rechargeForTreasureRanking},
                          {openingSpendRanking, "消费", "元宝", Global::rechargeForSpendingRanking},
                          {mergedRechargeRanking, "充值"}};

// Belongs to whichever ranking was drawn last, whatever its type, and is not cleared when the page
// closes.
PerLogin<std::int64_t> lastValue;

class PlaceLine : public PrizeLine {
 public:
  void draw(const ActivityCellRecord& cell) override {
    PrizeLine::draw(cell);
    const TableRow row = cell.row();
    const int type = pageTypeOf(cell.mainid);
    if (type == spendRanking) hide({"slot4", "slot5"});  // its places have up to three prizes
    if (isPhase(type)) hide({"slot5"});
    const bool isFirst = row["子条目|subId"] == 1;
    // Extra conditions concern the first place only, so they are written just on the line whose
    // subId is 1. The number in them comes from key4 of that same row.
    if (isFirst && type == treasureHuntRanking)
      write("text",
            row["文字1|text1"] + ("\n" + markup(18, COLOR_RICH::Yellow, "附加名次条件：寻宝达到" + row["关键字4|key4"] + "次")));
    if (isFirst && type == mergedRechargeRanking)
      write("note", white("第一名未满足" + row["关键字4|key4"] + "元宝\n领取第二名奖励"), Align::centre);
  }
};

class RankPrizes : public ActivityPage {
 public:
  RankPrizes() : ActivityPage("特惠活动4") {
    onTap("ranking", [this] {
      const Cell kind = record().row()["排行榜结算类型|RankkprizeType"];
      // A kind of 0 is a valid ranking for ordinary types, but a hunt phase needs at least 1. With
      // 0 in the table, a spendRanking page opens ranking 0, while a phase page only logs its
      // subid.
      if (kind.empty() || kind < (isPhase(record().pageType()) ? 1 : 0)) return debugLog("排行榜类型未找到==>", record().subid);
      openActivityRanking(kind);
    });
    widget<List>("rows")->showBar(false);
    for (int i = 0; i < 3; ++i)
      onTap(nth("phase1", i), [this, i] {
        // Buttons count from 0 and phases from 1. In phase 2 only the third button (2 + 1 > 2)
        // gives the message; a tap on the first two does nothing.
        if (i + 1 > phaseOf(record())) PushMsg("活动未开启");
      });
  }

  void draw(const ActivityDetailRecord& record) override {
    *lastValue = record.rankvalue;
    const std::vector<ActivityCellRecord> places = cells();
    showIf(FunctionOpen.GetbOpenByFunctionId(features::rankings), "ranking");
    const int type = record.pageType();
    // The empty check must come before places[0]; the same holds for ownPlace() below.
    write("condition", places.empty() || isPhase(type) ? "" : conditionOf(record, places[0]));
    const std::string hero = type == treasureHuntRanking && !places.empty() ? ownPlace(record, places[0])
                             : isPhase(type)                                ? ownSpending(record)
                                                                            : "";
    write("own", hero, Align::right);
    widget("rows")->setCorner(12, hero.empty() ? 23 : 34);  // leaves room for the hero's line below
    list("rows").renew<PlaceLine>(places, {.gap = 5});
    // In phase 2 the first button is grey and off, the second is on, and the third is off but not
    // grey.
    for (int i = 0; i < 3; ++i) {
      showIf(isPhase(type), nth("phase1", i));
      widget<Image>(nth("phase1", i))->wear(i + 1 == phaseOf(record) ? "tab.on" : "tab.off");
      grey(nth("phase1", i), i + 1 < phaseOf(record));
    }
  }

 private:
  static int phaseOf(const ActivityDetailRecord& record) { return record.row()["组位置"]; }

  static std::string conditionOf(const ActivityDetailRecord& record, const ActivityCellRecord& first) {
    const auto known = std::ranges::find(kinds, record.pageType(), &Kind::type);
    // A type without an entry gets type 0 and no `recharge`, so neither branch below adds a
    // recharge condition.
    const Kind kind = known == std::end(kinds) ? Kind{0, "--"} : *known;
    std::string text =
        paleGold("入榜条件：") + white(kind.verb + std::string("达到")) + green(first.row()["关键字3|key3"] + kind.unit);
    if (kind.type == treasureHuntRanking) {
      const bool carnival = menuOf(record.subid) == ActivityMenu::Carnival_Open;
      // Dereferencing `recharge` relies on the treasureHuntRanking entry in `kinds` naming a
      // constant. In the carnival hub another constant takes its place.
      text += white("，且本次活动充值金额达到") +
              green(globalValue(carnival ? Global::rechargeForTreasureRankingInCarnival : *kind.recharge)) + white("元宝");
    } else if (kind.recharge) {
      text += white(",且充值达到") + green(globalValue(*kind.recharge) + "元宝");
    }
    return text + white("可入榜。");
  }

  static std::string ownPlace(const ActivityDetailRecord& record, const ActivityCellRecord& first) {
    // A rank of 0 or less means that the hero isn't listed. The hunts come from the record, but
    // the recharged ingots come from the cell of the first place.
    const std::string place = record.rank > 0 ? std::to_string(record.rank) : "未上榜";
    return white20("我的名次：") + paleGold20(place) + white20("  当前寻宝次数：") + green20(std::to_string(record.rankvalue)) +
           white20("  当前充值元宝：") + green20(std::to_string(first.value));
  }

  static std::string ownSpending(const ActivityDetailRecord& record) {
    return white20("消费：" + std::to_string(record.rankvalue) + "    我的排名：" +
                   (record.rank <= 0 ? "未上榜" : std::to_string(record.rank)));
  }
};

HostedPage<RankPrizes> page{{spendRanking, spendContest, rechargeContest, mergedSpendRanking, treasureHuntRanking, huntPhase1,
                             huntPhase2, huntPhase3, openingSpendRanking, mergedRechargeRanking}};

}  // namespace

// Read by the ranking window for the hero's own spending, so the figure is that of the activity
// page drawn before it.
std::int64_t g_Operate2GetCostValue() { return *lastValue; }
