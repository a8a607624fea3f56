// A group of activities in the server's first days: rewards for the best players of a ranking, rewards for goals, and offers.
#include <algorithm>

#include "base/screen.h"
#include "screens/activities.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/slots.h"
#include "state/function_gate.h"
#include "state/ranking.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, lightOrange{22, COLOR_RICH::BOrange};

// Read from the activity that the cell itself belongs to, since one page mixes the cells of a
// whole group. SpecialGroup::draw() treats odd places as prizes and even ones as offers.
int placeInGroup(const ActivityCellRecord& cell) { return mydb_huodongzhu_tbl[cell.mainid]["组位置"]; }
int rankingOf(int mainId) { return mydb_huodongzhu_tbl[mainId]["排行榜结算类型|RankkprizeType"]; }

class GroupReward : public ClaimLine {
 public:
  GroupReward() : ClaimLine("开服活动3") {}
  void draw(const ActivityCellRecord& cell) override {
    ClaimLine::draw(cell);
    g_InitItemCell(*this, {.slots = inRow("slot1", 3), .scale = 0.7f}, rewardsOf(cell));
    constexpr int goals = 3;
    // Place 3 holds rewards for goals, which show the player's own progress. The other prizes show
    // who leads instead.
    const bool isGoal = placeInGroup(cell) == goals;
    showIf(!isGoal, "leader");
    const TableRow row = cell.row();
    // Once cell.get is set, the goal itself is passed as the progress. With key1 = 100 the row
    // then counts 100, whatever cell.value holds.
    if (isGoal) return writeProgress(cell, cell.get ? row["关键字1|key1"].integer() : cell.value);
    hide({"claim", "stamp", "dot"});
    write("text", markup(20, COLOR_RICH::PaleGold, row["文字1|text1"]));
    const int kind = rankingOf(cell.mainid);
    // The placeholder name means that the place is vacant, so "暂时领先" is added only to another
    // name. SpecialGroup::nameLeader() puts a known name here before the rows are drawn.
    const bool held = cell.szName != "虚位以待";
    write("leader",
          kind == -1           ? ""
          : kind != byRecharge ? std::string(row["文字2|text2"])
          : held               ? white(cell.szName + "\n") + lightOrange("暂时领先")
                               : white(cell.szName),
          Align::centre);
  }
};

class GroupOffer : public ClaimLine {
 public:
  GroupOffer() : ClaimLine("开服活动4") {}
  void draw(const ActivityCellRecord& cell) override {
    using namespace COLOR_RICH;
    ClaimLine::draw(cell);
    hide({"dot"});
    const TableRow row = cell.row();
    // A limit of 0 or less means unlimited. With a limit of 3, one purchase reads "1/3" in green,
    // and three read "3/3" in red.
    const int limit = row["次数限制|limitNum"];
    write("text", limit > 0 ? lightOrange("限购：") + markup(22, cell.nAwardedTime < limit ? Green : Red,
                                                             std::to_string(cell.nAwardedTime) + "/" + std::to_string(limit))
                            : markup(22, Green, "不限购"));
    const double full = row["关键字1|key1"].number(), now = row["关键字2|key2"].number();
    write("full price", lightOrange("原价：" + numberText(full) + "元宝"));
    write("price", lightOrange("现价：" + numberText(now) + "元宝"));
    // Rounds the price to the nearest tenth of the full one: 78 of 100 gives 0.83 * 10, thus 8.
    // Without a full price it is 10, which also avoids a division by zero. The clamp below keeps
    // the picture's number within 1 to 10: 2 of 100 gives 0 here and is shown as 1.
    const int tenths = full > 0 ? static_cast<int>((now / full + 0.05) * 10) : 10;
    picture("discount", "res/UIEditor/Ostrel/shop/" + std::to_string(std::clamp(tenths, 1, 10)) + "zhe.png");
    const std::vector<Reward> goods = rewardsOf(cell);
    showIf(!goods.empty(), "item");
    // Just the first reward is shown, and goods[0] exists only if the list isn't empty.
    if (!goods.empty()) iconIn(widget("item")).setItemData(goods[0].itemId, goods[0].count);
  }
};

class SpecialGroup : public ActivityPage {
 public:
  SpecialGroup() : ActivityPage("开服活动1") {
    for (const Tag rows : {Tag("rewards"), Tag("offers")}) widget<List>(rows)->showBar(false);
    onTap("ranking", [this] { openActivityRanking(kind()); });
    listen(rankingChanged, [this] { update(); });
    // Details of other activities in the group may arrive while this page is open. If one of them
    // is the recharge ranking, its leaders are requested again, regardless of `asked`.
    listen(activityDetailTold, [this](int mainId) {
      if (groupOf(mainId) == groupOf(record().subid) && rankingOf(mainId) == byRecharge) sendMsg_22_1(byRecharge);
    });
  }

  void draw(const ActivityDetailRecord&) override {
    std::vector<ActivityCellRecord> prizes, goods;
    for (ActivityCellRecord& cell : cells()) (placeInGroup(cell) % 2 ? prizes : goods).push_back(std::move(cell));
    // The names must be filled in before renew(), since GroupReward::draw() writes the leader from
    // the cell's szName.
    for (ActivityCellRecord& prize : prizes) nameLeader(prize);
    list("rewards").renew<GroupReward>(prizes, {.gap = 6});
    list("offers").renew<GroupOffer>(goods, {.gap = 6});
    showIf(kind() != -1 && FunctionOpen.GetbOpenByFunctionId(features::rankings), "ranking");
    const bool ranked = std::ranges::count(prizes, byRecharge, [](const auto& prize) { return rankingOf(prize.mainid); });
    // Asked once per page: the answer arrives as rankingChanged, which updates the page, and
    // asking on each draw could go on without end. `asked` stays false until the group has a
    // recharge prize.
    if (ranked && !std::exchange(asked, true)) sendMsg_22_1(byRecharge);
  }

 private:
  static void nameLeader(ActivityCellRecord& prize) {
    // subId counts from 1, the list of leaders from 0. A subId of 0 wraps around to the largest
    // size_t, so the range check below rejects it too.
    const std::size_t place = static_cast<std::size_t>(int(prize.row()["子条目|subId"])) - 1;
    // Other rankings and places beyond the known leaders keep the name that came with the cell.
    if (rankingOf(prize.mainid) != byRecharge || place >= rechargeLeaders->size()) return;
    const std::string& name = (*rechargeLeaders)[place].name;  // empty: nobody has reached this place yet
    if (!name.empty()) prize.szName = plainText(name);
  }

  // Returns the kind of the group's ranking; -1: there is none.
  int kind() const {
    // Takes the first activity of the group at place 1 that has a ranking type. Rows with an empty
    // type are passed over, so that they don't end the search.
    for (const TableRow activity : mydb_huodongzhu_tbl)
      if (activity["关联组"] == groupOf(record().subid) && activity["组位置"] == 1)
        if (const Cell kind = activity["排行榜结算类型|RankkprizeType"]; !kind.empty()) return kind;
    return -1;
  }

  bool asked = false;
};

// The banner belongs to the whole group.
HostedPage<SpecialGroup> page{
    {everyGroup}, {ActivityMenu::Open}, {.words = "活动描述：", .banner = [](const ActivityDetailRecord& record) {
                                           return bannerLike("kaifuhuodong/*.jpg")({.subid = record.row()["主标签"]});
                                         }}};

}  // namespace
