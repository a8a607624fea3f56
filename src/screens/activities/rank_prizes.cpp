// Rankings that pay prizes by places. The server sends them by itself.
#include <algorithm>

#include "base/function_gate.h"
#include "base/globals.h"
#include "base/screen.h"
#include "engine/log.h"
#include "screens/activities.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"

namespace {

using namespace PageType;

bool isPhase(int type) { return type >= huntPhase1 && type <= huntPhase3; }

// What the hero is ranked by, and how much a global constant asks him to recharge besides.
struct Kind {
  int type;
  const char* verb;
  const char* unit = "元宝";
  std::optional<Global> recharge = {};
};
constexpr Kind kinds[] = {{spendRanking, "消费"},
                          {spendContest, "消费", "元宝", Global::rechargeForSpendingRanking},
                          {rechargeContest, "充值"},
                          {mergedSpendRanking, "消费"},
                          {treasureHuntRanking, "寻宝", "次", Global::rechargeForTreasureRanking},
                          {openingSpendRanking, "消费", "元宝", Global::rechargeForSpendingRanking},
                          {mergedRechargeRanking, "充值"}};

PerLogin<std::int64_t> lastValue;

class PlaceLine : public PrizeLine {
 public:
  void draw(const ActivityCellRecord& cell) override {
    PrizeLine::draw(cell);
    const TableRow row = cell.row();
    const int type = pageTypeOf(cell.mainid);
    if (type == spendRanking) hide({"slot4", "slot5"});  // it has three at most
    if (isPhase(type)) hide({"slot5"});
    if (row["子条目|subId"] != 1) return;
    const auto add = [&](const std::string& condition) {
      write("text", row["文字1|text1"] + ("\n" + markup(18, COLOR_RICH::Yellow, condition)));
    };
    if (type == treasureHuntRanking) add("附加名次条件：寻宝达到" + row["关键字4|key4"] + "次");
    if (type == mergedRechargeRanking) add("第一名未满足" + row["关键字4|key4"] + "元宝\n领取第二名奖励");
  }
};

class RankPrizes : public ActivityPage {
 public:
  RankPrizes() : ActivityPage("特惠活动4") {
    onTap("ranking", [this] {
      const Cell kind = record().row()["排行榜结算类型|RankkprizeType"];
      if (kind.empty() || kind < (isPhase(record().pageType()) ? 1 : 0))
        return debugLog("排行榜类型未找到==>", record().subid);
      openActivityRanking(kind);
    });
    widget<List>("rows")->showBar(false);
    for (int i = 0; i < 3; ++i)
      onTap(nth("phase1", i), [this, i] {
        if (i + 1 > phaseOf(record())) PushMsg("活动未开启");
      });
  }

  void draw(const ActivityDetailRecord& record) override {
    *lastValue = record.rankvalue;
    const std::vector<ActivityCellRecord> places = cells();
    constexpr int rankings = 9;
    showIf(FunctionOpen.GetbOpenByFunctionId(rankings), "ranking");
    const int type = record.pageType();
    write("condition", places.empty() || isPhase(type) ? "" : conditionOf(record, places[0]));
    const std::string hero = type == treasureHuntRanking && !places.empty() ? ownPlace(record, places[0])
                             : isPhase(type)                                ? ownSpending(record)
                                                                            : "";
    write("own", hero, Align::right);
    widget("rows")->setCorner(12, hero.empty() ? 23 : 34);  // the hero's line stands below
    list("rows").renew<PlaceLine>(places, {.gap = 4});
    for (int i = 0; i < 3; ++i) {
      showIf(isPhase(type), nth("phase1", i));
      widget<Image>(nth("phase1", i))->wear(i + 1 == phaseOf(record) ? "tab.on" : "tab.off");
      grey(nth("phase1", i), i + 1 < phaseOf(record));
    }
  }

 private:
  static int phaseOf(const ActivityDetailRecord& record) { return record.row()["组位置"]; }

  static std::string conditionOf(const ActivityDetailRecord& record, const ActivityCellRecord& first) {
    using namespace COLOR_RICH;
    const auto known = std::ranges::find(kinds, record.pageType(), &Kind::type);
    const Kind kind = known == std::end(kinds) ? Kind{0, "--"} : *known;
    std::string text = markup(22, PaleGold, "入榜条件：") + markup(22, White, kind.verb + std::string("达到")) +
                       markup(22, Green, first.row()["关键字3|key3"] + kind.unit);
    if (kind.type == treasureHuntRanking) {
      const bool carnival = menuOf(record.subid) == ActivityMenu::Carnival_Open;
      text += markup(22, White, "，且本次活动充值金额达到") +
              markup(22, Green, globalValue(carnival ? Global::rechargeForTreasureRankingInCarnival : *kind.recharge)) +
              markup(22, White, "元宝");
    } else if (kind.recharge) {
      text += markup(22, White, ",且充值达到") + markup(22, Green, globalValue(*kind.recharge) + "元宝");
    }
    return text + markup(22, White, "可入榜。");
  }

  static std::string ownPlace(const ActivityDetailRecord& record, const ActivityCellRecord& first) {
    using namespace COLOR_RICH;
    const std::string place = record.rank > 0 ? std::to_string(record.rank) : "未上榜";
    return markup(20, White, "我的名次：") + markup(20, PaleGold, place) +
           markup(20, White, "  当前寻宝次数：") + markup(20, Green, std::to_string(record.rankvalue)) +
           markup(20, White, "  当前充值元宝：") + markup(20, Green, std::to_string(first.value));
  }

  static std::string ownSpending(const ActivityDetailRecord& record) {
    return markup(20, COLOR_RICH::White, "消费：" + std::to_string(record.rankvalue) + "    我的排名：" +
                                             (record.rank <= 0 ? "未上榜" : std::to_string(record.rank)));
  }
};

HostedPage<RankPrizes> page{{spendRanking, spendContest, rechargeContest, mergedSpendRanking,
                             treasureHuntRanking, huntPhase1, huntPhase2, huntPhase3, openingSpendRanking,
                             mergedRechargeRanking}};

}  // namespace

std::int64_t g_Operate2GetCostValue() { return *lastValue; }
