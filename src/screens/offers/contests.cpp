// Contests in recharging and in spending between the players of all servers. There are rewards for the best places, for a goal of
// each day, and for goals of the whole contest.
#include <algorithm>

#include "base/record.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "engine/change.h"
#include "engine/http.h"
#include "screens/activities.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/dates.h"
#include "screens/kit/lone_activity.h"
#include "state/platform.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

// Everything in which the two contests differ. The page, the ranking and the dots are shared and
// read these values.
struct Contest {
  ActivityMenu menu;
  const char *service, *amount, *title, *caption;
  int rankingType, rankKind;
  bool always = false;  // the ranking always comes from the service, whatever the table says
};
constexpr Contest recharging{
    ActivityMenu::AcrossServerCharge, "GetInfo/AllServerRet.php?", "已充值元宝：", "", "", PageType::crossServerRecharge, 23};
constexpr Contest spending{ActivityMenu::AcrossServerPay,
                           "GetInfo/AllConsumeRet.php?",
                           "已消费元宝：",
                           "res/UIEditor/Ostrel/kuafuzhengfeng/xftitle.png",
                           "res/UIEditor/Ostrel/kuafuzhengfeng/xfbiaoti.png",
                           PageType::crossServerSpending,
                           25,
                           true};

// In seconds, like the server's time. The 64 bits match the times that it is combined with.
constexpr std::int64_t day = 24 * 60 * 60;

// The activities of a contest, in the order of their main ids. 0: it isn't open.
struct Parts {
  int ranking = 0, goals = 0, goalsOfDays = 0;
  // The parts are filled in order, so if the last one is there, the other two are as well.
  bool areComplete() const { return goalsOfDays != 0; }
};
Parts partsOf(ActivityMenu menu) {
  // The parts are told apart only by the order of their ids: the lowest is the ranking, the next
  // the goals of the whole contest, the third those of the days. resize() fills missing places
  // with 0, so two open activities leave goalsOfDays at 0 and the contest counts as incomplete.
  std::vector<int> parts = ActivityInfo->openIn(menu);
  std::ranges::sort(parts);
  parts.resize(3);
  return {parts[0], parts[1], parts[2]};
}

// Gives no rows while the details of the activity are unknown, so callers can loop over the result
// without a check.
std::vector<ActivityCellRecord> rowsOf(int mainId) {
  const ActivityDetailRecord* record = ActivityInfo->detail(mainId);
  return record ? g_OprateCellData(*record) : std::vector<ActivityCellRecord>();
}

// Returns the day of the contest, from 1. A day includes the second in which the next one begins. 0: the contest hasn't begun, or
// the server hasn't told its start.
std::int64_t dayOf(const Parts& parts) {
  const ActivityDetailRecord* const daily = ActivityInfo->detail(parts.goalsOfDays);
  // With a start at 1000, the time 1000 gives 0 and 1001 gives day 1. 87400 is still day 1, since
  // 86399 / 86400 is 0, and 87401 is day 2.
  return daily && server.time() > daily->begintime ? (server.time() - daily->begintime - 1) / day + 1 : 0;
}

// Returns today's goal, and then the goals of the whole contest.
std::vector<ActivityCellRecord> goalsOf(const Parts& parts) {
  std::vector<ActivityCellRecord> goals;
  const std::vector<ActivityCellRecord> days = rowsOf(parts.goalsOfDays);
  // Row n belongs to day n, hence the - 1. Before the start, or after the last day in the table,
  // there is no goal for today, and only those of the whole contest follow.
  if (const std::int64_t today = dayOf(parts); today > 0 && today <= std::ssize(days)) goals.push_back(days[today - 1]);
  for (const ActivityCellRecord& goal : rowsOf(parts.goals)) goals.push_back(goal);
  return goals;
}

class PrizeRow : public RewardLine {
 public:
  PrizeRow() : RewardLine(6, "跨服争锋2") {}
  void draw(const ActivityCellRecord& cell) override {
    RewardLine::draw(cell);
    // The list mixes two kinds of rows. Goals keep their claim button; prizes for places in the
    // ranking have nothing to claim by hand, so their button, stamp and dot are hidden.
    const int type = pageTypeOf(cell.mainid);
    if (type != recharging.rankingType && type != spending.rankingType) return caption("领 取", "已领取");
    hide({"claim", "stamp", "dot"});
    // Only the first three places show a name below the rewards. update() has put the holder's
    // name into szName if it is known.
    if (cell.row()["子条目|subId"] <= 3) add("\n" + markup(20, COLOR_RICH::PaleGold, plainText(cell.szName)));
  }
};

class ContestPage : public Page {
 public:
  // The parts are determined once, when the page is built, and stay the same while it is open.
  explicit ContestPage(const Contest& contest) : Page("跨服争锋"), contest(contest), parts(partsOf(contest.menu)) {
    onTap("close", Sound::close, [this] { close(); });
    if (*contest.title) {
      picture("title art", contest.title);
      picture("caption art", contest.caption);
    }
    const bool complete = parts.areComplete();
    show({"ranking"}, complete);
    // Without all parts, the page still asks for the details, but it sets up no listeners or timer
    // and stays without prizes.
    if (!complete) {
      askHowFar();
      hide({"news"});
      list("prizes").clear();
      return;
    }
    waiting.ask([this] { askHowFar(); });
    showNews(*this, Tag("news"), parts.ranking);
    onTap("ranking", [this] { openRanking(); });
    // The ranking's details carry the times of the contest, which the web service needs. That is
    // why the service is asked here and not in the constructor.
    listen(activityDetailTold, [this](int mainId) {
      if (mainId == parts.ranking) takeContest();
      update();
    });
    every(1, [this] {
      // Both values are worked out before they are combined. Inside the condition, || would skip
      // means.changed() on a new day, and the same change would then cause a second request a
      // second later.
      const bool isNewDay = changeTo(shownDay, dayOf(parts)), hasOtherMeans = means.changed();
      if (isNewDay || hasOtherMeans) askHowFar();
    });
  }

  void update() override {
    if (!parts.areComplete()) return;
    // The details of the ranking are enough to end the waiting. Rows of the other parts are added
    // when their details arrive.
    if (ActivityInfo->detail(parts.ranking)) waiting.end();
    // Remembered so that the timer notices the next change of day and asks only then.
    shownDay = dayOf(parts);
    std::vector<ActivityCellRecord> all;
    for (ActivityCellRecord& prize : rowsOf(parts.ranking)) {
      // Only prizes are in `all` so far, so its size is the index of the current place: the first
      // prize gets the first holder, and so on. Places without a known holder keep the name they
      // came with.
      if (all.size() < holders.size()) prize.szName = holders[all.size()];
      all.push_back(prize);
    }
    for (const ActivityCellRecord& goal : goalsOf(parts)) all.push_back(goal);
    list("prizes").renew<PrizeRow>(all, {.gap = 5});
  }

 private:
  // Asks for each activity of the contest separately, since each has its own progress.
  void askHowFar() const {
    for (const int mainId : ActivityInfo->openIn(contest.menu)) send_msg_28_59(contest.menu, mainId);
  }

  void takeContest() {
    using namespace COLOR_RICH;
    const ActivityDetailRecord& record = *ActivityInfo->detail(parts.ranking);
    // Both times must be set before ask() below, which sends them to the service.
    start = record.begintime;
    end = record.endsAt();
    write("time", markup(20, White, "活动时间：") +
                      markup(20, Green, dateText(start, "%m月%d日%H时") + "-" + dateText(end, "%m月%d日%H时")));
    list("description").write(markup(20, White, "活动介绍：" + record.row()["活动内容描述|text1"]));
    // The callback is empty because take() already does the work here: it fills in the names and
    // the hero's rank. Only openRanking() needs the result itself.
    ask([](const auto&...) {});
  }

  void openRanking() {
    const int kind = mydb_huodongzhu_tbl[parts.ranking]["排行榜结算类型|RankkprizeType"];
    // If the table names another kind of ranking, the game's own ranking of that kind is opened.
    // The web service is used for the contest's own kind, or if the contest always takes it from
    // there.
    if (!contest.always && kind != contest.rankKind) return openActivityRanking(kind);
    ask(
        [](const GivenRanking& ranking) {
          if (!isLate()) PushUI(UI_Activity_SpecialHandle_Rank(ranking));
        },
        [] { PushMsg("排行榜获取失败，请检查网络！"); });
  }

  // Asks the web service that ranks the players of all servers. Calls `inVain` if the answer isn't a ranking but, for example, a
  // proxy's error page.
  void ask(std::function<void(const GivenRanking&)> then, std::function<void()> inVain = [] {}) {
    httpPost(UtiltityTool.statisticsAddress(contest.service),
             formBody({{"platform", std::to_string(*heroPlatform)},
                       {"zoneid", std::to_string(LOGIN_DATA.server)},
                       {"stime", std::to_string(start)},
                       {"etime", std::to_string(end)},
                       {"rolename", PlayerPool.getHero()->fullname}}),
             keepsButtonWaiting(whileOpen([this, then = std::move(then), inVain = std::move(inVain)](const std::string& answer) {
               // An answer without players can be a valid empty ranking or something unreadable,
               // and readRecords() gives no records for either. These texts count as an empty
               // ranking; anything else without records counts as a failure.
               constexpr std::string_view nobody[] = {"", "0", "nil", "[]", "{}"};
               const std::vector<Record> players = readRecords(answer);
               if (!players.empty() || std::ranges::count(nobody, answer)) then(take(players));
               else inVain();
             })));
  }

  GivenRanking take(std::vector<Record> players) {
    using namespace COLOR_RICH;
    // Ranks arrive as text and are compared as numbers, since as text "10" would come before "9".
    const auto rankOf = [](const Record& player) { return Cell(player["rank"]).integer(); };
    GivenRanking ranking{.kind = contest.rankKind, .ownValue = "0"};
    // A record with rank -1 is no place in the ranking; it only carries the hero's own sum. It is
    // taken out before sorting, or it would end up first. Without such a record, the sum stays
    // "0".
    std::erase_if(players, [&](const Record& player) {
      if (rankOf(player) != -1) return false;
      ranking.ownValue = player["SumYB"];
      return true;
    });
    std::ranges::stable_sort(players, {}, rankOf);
    std::vector<std::string>& names = ranking.names;
    // Filled after sorting, so that `names` and `players` have the same order and one index serves
    // for both.
    for (const Record& player : players) names.push_back(player["RoleName"]);
    // An empty answer doesn't wipe out the names that an earlier one has told.
    if (!names.empty()) holders = names;
    const auto own = std::ranges::find(names, PlayerPool.getHero()->fullname);
    const bool listed = own != names.end();
    const auto place = own - names.begin();
    const auto tell = [](const char* words, const std::string& value) {
      return markup(20, White, words) + markup(20, PaleGold, value);
    };
    // The rank that the service tells, since its list may leave out players before the hero.
    if (listed) ranking.ownPlace = static_cast<int>(rankOf(players[place]));
    write("rank", tell("我的排名：", listed ? std::to_string(ranking.ownPlace) : "未上榜"));
    show({"sum", "gap"}, listed);
    if (listed) {
      const std::string reached = players[place]["SumYB"];
      write("sum", tell(contest.amount, reached));
      // The gap is shown only if the record before the hero's is really the next rank. With ranks
      // 1, 2, 3 and 57, the hero at 57 sees no gap, because 3 isn't 56. With neighbours at 900 and
      // 750, it is 150.
      const bool known = place > 0 && rankOf(players[place - 1]) == ranking.ownPlace - 1;
      write("gap", known
                       ? tell("距离上一名还差：", numberText(Cell(players[place - 1]["SumYB"]).number() - Cell(reached).number()))
                       : "");
    }
    // Draws the prizes again with the new names. update() sends no request, so this can't go round
    // in circles.
    update();
    return ranking;
  }

  // Refers to one of the two constants above, which last as long as the program.
  const Contest& contest;
  const Parts parts;
  std::vector<std::string> holders;  // names of the players at the best places, as far as the service has told them
  std::int64_t start = 0, end = 0;
  std::int64_t shownDay = 0;
  Waiting waiting{*this, "prizes"};
  Means means{Means::ingots};
};

// A type of its own for each contest, since a slot opens its page without arguments.
struct AcrossServerCharge : ContestPage {
  AcrossServerCharge() : ContestPage(recharging) {}
};
struct AcrossServerPay : ContestPage {
  AcrossServerPay() : ContestPage(spending) {}
};
Slot<AcrossServerCharge> chargePage;
Slot<AcrossServerPay> payPage;
const ActivityIcon icons[] = {{ActivityMenu::AcrossServerCharge, HudIcon::rechargeContest, [] { return chargePage.open(); }},
                              {ActivityMenu::AcrossServerPay, HudIcon::spendingContest, [] { return payPage.open(); }}};

// Whether a goal can be claimed. Until the details are known, the server's list of activities decides.
bool goalWaits(ActivityMenu menu) {
  const Parts parts = partsOf(menu);
  if (!parts.areComplete()) return false;
  // Details are needed for both kinds of goals. If one is still missing, the server's marks for
  // the two activities are used instead, so the dot can show before the page has ever been opened.
  if (!ActivityInfo->latest(parts.goals) || !ActivityInfo->latest(parts.goalsOfDays))
    return ActivityInfo->running[parts.goals].hasdot || ActivityInfo->running[parts.goalsOfDays].hasdot;
  // goalsOf() includes only today's goal of the daily ones, so the dot follows the same goals that
  // the page lists.
  return std::ranges::any_of(goalsOf(parts), [](const ActivityCellRecord& goal) { return goal.can && !goal.get; });
}
const ActivityDot dots[] = {{ActivityMenu::AcrossServerCharge, [] { return goalWaits(ActivityMenu::AcrossServerCharge); }},
                            {ActivityMenu::AcrossServerPay, [] { return goalWaits(ActivityMenu::AcrossServerPay); }}};

}  // namespace
