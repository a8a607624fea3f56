/*
 * Shows the ranking by recharged ingots, with the reward for each place and the hero's distance to
 * the next place up. The constructor asks the server for the ranking, and activityRankingTold
 * brings the answer. Until then draw shows the rewards without merging in the ranking, and a dash
 * for the distance. A change in the player's own total makes draw ask again, since the places may
 * have shifted.
 */
#include "base/screen.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/slots.h"
#include "state/activity_ranking.h"
#include "state/ranking.h"

namespace {

class PlaceLine : public Row<ActivityCellRecord> {
 public:
  PlaceLine() : Row("充值排行1") {}
  void draw(const ActivityCellRecord& place) override {
    const TableRow row = place.row();
    // An empty cell adds no second line below the holder's name.
    const Cell condition = row["文字2|text2"];
    write("place", row["文字1|text1"]);
    write("holder", markup(20, COLOR_RICH::White, plainText(place.szName)) + (condition ? "\n" + condition : ""), Align::centre);
    g_InitItemCell(*this, {.slots = inRow("slot1", 6), .scale = 0.8f}, rewardsOf(place));
  }
};

class Activity_ChargeRank : public LoneActivity {
 public:
  explicit Activity_ChargeRank(ActivityMenu menu = ActivityMenu::ChargeRank)
      : LoneActivity("充值排行", {.pageType = PageType::rechargeRankingAlone,
                                  .menu = menu,
                                  .closing = Tag("close"),
                                  .sound = Sound::none,
                                  .timeLeft = Tag("time"),
                                  .news = Tag("news"),
                                  .follows = Means::ingots}) {
    const TableRow activity = mydb_huodongzhu_tbl[mainId];
    list("description").write(markup(20, COLOR_RICH::White, "活动介绍：" + activity["活动内容描述|text1"]));
    listen(activityRankingTold, [this] {
      // The ranking is shared state and may be of another kind. Its places are used just while the
      // kind matches this page's.
      told = activityRanking->kind == kind;
      update();
    });
    askForRanking();
  }

  void draw(const ActivityDetailRecord& record) override {
    using namespace COLOR_RICH;
    // Stores the new total and keeps the old one for the comparison. On the first draw the old
    // value is -1, which prevents a second request right after the constructor's.
    const std::int64_t before = std::exchange(recharged, record.rankvalue);
    if (before >= 0 && before != recharged) askForRanking();  // the player's place may have changed
    const auto& places = activityRanking->places;
    std::vector<ActivityCellRecord> rewards = cells();
    if (told) g_ActivityRankData(rewards, *activityRanking);
    list("places").renew<PlaceLine>(rewards, {.gap = 2});
    const auto tell = [](const char* words, const std::string& value) {
      return markup(20, White, words) + markup(20, PaleGold, value);
    };
    write("recharged", tell("已充值元宝：", std::to_string(record.rankvalue)));
    write("rank", tell("我的排名：", record.rank > 0 ? std::to_string(record.rank) : "未上榜"));
    // A negative rank becomes 0 before the conversion, as it would otherwise turn into a huge
    // unsigned number.
    const auto own = static_cast<std::size_t>(std::max(record.rank, 0));  // the hero's place, from 1; 0: not ranked
    // The first place has nobody ahead, and a rank beyond either list can't be looked up, so both
    // cases show a dash.
    const bool known = told && own > 1 && own <= std::min(places.size(), rewards.size());
    // Places count from 1 and the vector from 0. For rank 3 this takes places[1] minus places[2],
    // so scores of 500 and 420 give 80.
    write("gap", tell("距离上一名还差：", known ? std::to_string(places[own - 2].score - places[own - 1].score) : "-"));
  }

 private:
  void askForRanking() const {
    constexpr int tellOnly = 2;
    // An activity without a positive kind has no ranking to ask for, so no message is sent.
    if (kind > 0) sendMsg_22_1(kind, tellOnly);
  }

  // Can use mainId because the base class is constructed before the members. The constructor's
  // body in turn relies on this value when it asks for the ranking.
  const int kind = mydb_huodongzhu_tbl[mainId]["排行榜结算类型|RankkprizeType"];
  bool told = false;            // whether the ranking has been told since the page opened
  std::int64_t recharged = -1;  // ingots that the player has recharged; -1: not known yet
};

Slot<Activity_ChargeRank> page;
const ActivityIcon icons[] = {
    {ActivityMenu::ChargeRank, HudIcon::rechargeRanking, [] { return page.open(); }},
    {ActivityMenu::ChargeRank_Open, HudIcon::newServersRechargeRanking, [] { return page.open(ActivityMenu::ChargeRank_Open); }}};

}  // namespace
