// Rankings of the server's first days, and the reward for its first siege.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/dates.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/mounts.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, brightGold{20, COLOR_RICH::BGold}, green{20, COLOR_RICH::Green},
    yellow{20, COLOR_RICH::Yellow};

const Table mydb_zuoqi_tbl{"zuoqi"};
using namespace PageType;

// Joins the mount's name and its stage from the table. Both the hero's own mount and the ranking's
// condition are written this way, so they can be compared.
std::string mountGrade(int grade) {
  const TableRow row = mydb_zuoqi_tbl[grade];
  return std::string(row["坐骑名称"]) + std::string(row["前端阶数"]) + "阶";
}

std::string ownMount() {
  // Until the feature is open, a notice stands in for the mount. A hero without a mount id is
  // shown with grade 1.
  return FunctionOpen.GetbOpenByFunctionId(features::mounts) ? mountGrade(MountsInfo->getMountsId().value_or(1)) : "功能尚未开启";
}

// The words for one ranking: `wanted` and `unit` enclose the goal in the condition, and `own`
// precedes the hero's value. `value` is a plain function pointer, so its lambdas can't capture
// anything.
struct Kind {
  int type;
  const char *wanted, *unit, *own;
  std::string (*value)(const ActivityDetailRecord&);
};
// Level, vein, mount and power are read from the hero's current state, boss kills and recharge
// from the activity's record. Recharge falls back to dayYB while rankvalue is 0: a rankvalue of 0
// and a dayYB of 50 show 50.
constexpr Kind kinds[] = {
    {levelRanking, "等级达到", "", "我的等级：",
     [](const ActivityDetailRecord&) { return std::to_string(PlayerPool.getHero()->dwLevel); }},
    {veinRanking, "龙脉等级达到", "", "我的龙脉：",
     [](const ActivityDetailRecord&) { return std::to_string(PlayerPool.getHero()->dragonprogress); }},
    {mountRanking, "坐骑等级达到", "", "我的坐骑：", [](const ActivityDetailRecord&) { return ownMount(); }},
    {powerRanking, "战力达到", "", "我的战力：",
     [](const ActivityDetailRecord&) { return std::to_string(PlayerPool.getHero()->nFighting); }},
    {bossRanking, "BOSS击杀数量达到", "", "击杀数量：",
     [](const ActivityDetailRecord& record) { return std::to_string(record.rankvalue); }},
    {rechargeRanking, "充值达到", "元宝", "我的充值：",
     [](const ActivityDetailRecord& record) { return std::to_string(record.rankvalue ? record.rankvalue : record.dayYB); }},
};

std::string moment(std::int64_t time) { return dateText(time, "%m月%d日%H时%M分"); }

constexpr std::size_t rewardPlaces = 3;  // slots for rewards in a row

class Band : public PrizeLine {
 public:
  void draw(const ActivityCellRecord& cell) override {
    PrizeLine::draw(cell);
    hide({"slot4", "slot5"});
    const TableRow row = cell.row();
    write("text", markup(22, COLOR_RICH::BGold, row["文字1|text1"]));
    constexpr int named = 3;
    // Only places 1 to 3 can show a holder. The hero's name at place 4 is left out, and an empty
    // name leaves the note blank.
    const bool isNamed = row["子条目|subId"] <= named && !cell.szName.empty();
    write("note", isNamed ? yellow(cell.szName) + "\n" + green("暂时领先") : "", Align::centre);
  }
};

// The server only tells the hero's own place. The others may have holders, too, so they aren't shown as vacant.
void nameHolders(std::vector<ActivityCellRecord>& places, int own) {
  // Overwrites the name of each place. With own = 2, only the row whose subId is 2 gets the hero's
  // name, and the others become empty.
  for (ActivityCellRecord& place : places)
    place.szName = place.row()["子条目|subId"] == own ? plainText(PlayerPool.getHero()->fullname) : "";
}

class SiegeBand : public RewardLine {
 public:
  SiegeBand() : RewardLine(rewardPlaces) {}
  void draw(const ActivityCellRecord& cell) override {
    RewardLine::draw(cell);
    write("text", brightGold(cell.row()["文字1|text1"]));
  }
};

class OpeningRank : public ActivityPage {
 public:
  OpeningRank() : ActivityPage("特惠活动4") {
    hide({"ranking", "phase1", "phase2", "phase3"});  // these rankings have no screen of their own and no phases
    widget<List>("rows")->showBar(false);
    listen(heroChanged, [this] { tellOwn(); });  // the hero's values may change while the page is open
  }

  void draw(const ActivityDetailRecord& record) override {
    // A copy of its own, since nameHolders() writes into it.
    std::vector<ActivityCellRecord> offers = cells();
    nameHolders(offers, record.rank);
    const bool isSiege = record.pageType() == siegeRanking;
    if (isSiege) list("rows").renew<SiegeBand>(offers, {.gap = 8});
    else list("rows").renew<Band>(offers, {.gap = 4});
    write("period", white("活动时间：") + green(moment(record.begintime) + " - " + moment(record.endsAt())), Align::right);
    // Comes before the early returns below, so that the hero's line is also cleared on the siege's
    // page, where tellOwn() finds no ranking.
    tellOwn();
    const Kind* const kind = kindOf(record);
    if (!kind) return write("condition", brightGold("温馨提示：开服第五天开启王城攻城战。"));
    // Without offers there is no first row to read the goal from.
    if (offers.empty()) return write("condition", "");
    // The first offer's goal stands for the whole ranking. For mounts it is a grade, which
    // mountGrade() turns into a name; otherwise the unit follows the number, so 1000 in the
    // recharge ranking reads "1000元宝".
    const Cell goal = offers[0].row()["关键字3|key3"];
    write("condition", brightGold("入榜条件：") + white(kind->wanted) +
                           green(kind->type == mountRanking ? mountGrade(goal) : goal + kind->unit) + white("可入榜。"));
  }

 private:
  static const Kind* kindOf(const ActivityDetailRecord& record) {
    // Searches by Kind::type. If nothing matches, the result is the end of the array, which must
    // not be dereferenced.
    const Kind* const kind = std::ranges::find(kinds, record.pageType(), &Kind::type);
    return kind == std::end(kinds) ? nullptr : kind;  // nullptr: the reward for the siege, which has no ranking
  }

  // Uses record() instead of a parameter, since heroChanged calls it outside draw(), too. A rank
  // of 0 or less is written as outside the first 20.
  void tellOwn() const {
    const Kind* const kind = kindOf(record());
    if (!kind) return write("own", "");
    write("own",
          white("我的排名：") + yellow(record().rank > 0 ? std::to_string(record().rank) : "未进前20名") +
              white(std::string("    ") + kind->own) + yellow(kind->value(record())),
          Align::right);
  }
};

// Except for siegeRanking, each type here has an entry in `kinds`. A new type without one would
// get the siege's hint and no line about the hero.
HostedPage<OpeningRank> page{{levelRanking, veinRanking, mountRanking, powerRanking, bossRanking, rechargeRanking, siegeRanking},
                             {},
                             {.time = "", .banner = bannerLike("jingcaihuodong/*.jpg")}};

}  // namespace
