// A recharge contest between the players of all servers at an anniversary. The ranking comes from the operator's statistics
// service.
#include <algorithm>
#include <map>

#include "base/record.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/http.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/glow.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/slots.h"
#include "screens/kit/tabs.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "state/amounts.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/platform.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, white22{22, COLOR_RICH::White}, green{22, COLOR_RICH::Green},
    yellow{20, COLOR_RICH::Yellow};

// Names come as "[S3]Hero", for the player Hero of the server S3, and are shown as "S3-Hero".
std::string shownPlayer(std::string name) {
  // A name without a leading bracket has no server part and is kept whole. Otherwise the first
  // character is dropped before the closing bracket becomes the dash.
  if (!name.starts_with('[')) return plainText(name);
  return plainText(StringReplace(name.substr(1), "]", "-"));
}

// As it stands by default, a Place has rank 0, which means unranked, and no name, which holder()
// shows as a vacant place.
struct Place {
  int rank = 0;
  std::string name;  // as it is shown
  std::int64_t ingots = 0;

  std::string holder() const { return name.empty() ? "虚位以待" : name; }
};

class PlaceRow : public Row<Place> {
 public:
  PlaceRow() : Row("周年龙榜1") {}
  void draw(const Place& place) override {
    constexpr int medals = 3;
    const bool medal = place.rank <= medals;
    showIf(medal, "medal");
    // The pictures are numbered against the ranks: rank 1 takes icon3, and rank 3 takes icon1.
    if (medal) picture("medal", "res/UIEditor/Ostrel/zhucheng/icon" + std::to_string(medals + 1 - place.rank) + ".png");
    write("rank", medal ? "" : std::to_string(place.rank));
    write("name", markup(19, medal ? COLOR_RICH::Yellow : COLOR_RICH::White, place.holder()));
  }
};

class Anniversary_Tips : public Page {
 public:
  Anniversary_Tips(int item, int index) : Page("周年奖励预览") {
    onTap("mask", [this] { close(); });
    iconIn(widget("item")).setItemData(item);
    write("name", markup(22, itemColour(item), itemName(item)));
    // showTiers() passes 1 for the first showcase and 2 for the second; any number but 1 gets the
    // second heading.
    picture("heading", std::string("res/UIEditor/Ostrel/longbang/") + (index == 1 ? "huangjinliwu" : "chunyinliwu") + ".png");
  }
};
Slot<Anniversary_Tips> preview{[] { return preview.open(items::phoenixDress, 1); }};

// The page draws from two sources that answer independently: the activity's detail for the goals,
// and the statistics service for the ranking. Each answer redraws what depends on it, and the page
// has to look right before either has come.
class Anniversary : public Page {
 public:
  Anniversary() : Page("周年龙榜") {
    onTap("close", Sound::close, [this] { close(); });
    // If one of the two activities is not open, its id stays 0. The methods below test for that or
    // get no record for it.
    for (const int mainId : ActivityInfo->openIn(ActivityMenu::AnniversaryRank)) {
      if (pageTypeOf(mainId) == PageType::dragonRanking) contest = mainId;
      if (pageTypeOf(mainId) == PageType::dragonGoals) goals = mainId;
    }
    showIf(goals, "rules");  // the rules are about the goals
    onTap("rules", [this] { PushUI(UI_ActivityPumpkin_Explain(mydb_huodongzhu_tbl[goals]["活动内容描述|text1"])); });
    for (int i = 0; i < 2; ++i)
      onTap(nth("claim1", i), [this, i] {
        // The buttons are bound once, but drawGoals() replaces the offers later, so the index is
        // checked at the tap and not here.
        if (i < std::ssize(offers)) claim(offers[i]);
      });
    // The tiers depend only on the tables and on contest, which no longer changes, so they are
    // drawn once. contest has to be known by now.
    showTiers();
    listen(activityDetailTold, [this](int mainId) {
      if (mainId != goals) return;
      drawGoals();
      drawStanding();
    });
    // The countdown needs a new text each second. The same timer notices a change of the hero's
    // ingots, after which both sources are asked again.
    every(1, [this] {
      tellTime();
      if (means.changed()) ask();
    });
    // These first drawings use what is already known, so the page is filled while the answers to
    // ask() are under way.
    drawGoals();
    drawStanding();
    openTab(0);
    ask();
  }

 private:
  // The preview is a page of its own, so it has to be closed along with this one.
  void closed() override { preview.close(); }

  // The goals are asked for only if their activity is open, but the ranking is asked for in any
  // case. The callback uses this page, which is why it is wrapped in whileOpen().
  void ask() {
    if (goals) send_msg_28_59(menuOf(goals), goals);
    httpPost(UtiltityTool.statisticsAddress("GetInfo/AllDragonRet.php?"),
             formBody({{"platform", std::to_string(*heroPlatform)},
                       {"rolename", PlayerPool.getHero()->fullname},
                       {"zoneid", std::to_string(LOGIN_DATA.server)}}),
             whileOpen([this](const std::string& text) { standingTold(text); }));
  }

  void openTab(int tab) const {
    showIf(tab == 0, "tiers");
    showIf(tab == 1, "goals");
  }

  void showTiers() const {
    const std::vector<TableRow>& tiers = entriesOf(contest);
    // The layout has five tiers. Missing ones are hidden, and entries after the fifth are not
    // shown.
    for (int i = 0; i < 5; ++i) {
      const bool there = i < std::ssize(tiers);
      showIf(there, nth("tier1", i));
      if (!there) continue;
      const int best = tiers[i]["关键字1|key1"], worst = tiers[i]["关键字2|key2"];
      // A tier from 4 to 10 is written as 第4-10名, and one from 1 to 1 as 第1名.
      write(nth("places1", i), "第" + std::to_string(best) + (worst > best ? "-" + std::to_string(worst) : "") + "名");
      if (i < named) showIf(best == i + 1 && worst <= best, nth("holder1", i));  // else these prizes are for other places, too
      // The prize slots are numbered on from tier to tier, six for each, so the third tier starts
      // 12 slots after prize1.
      g_InitItemCell(*this, {.slots = inRow(nth("prize1", places * i), places), .scale = 0.7f},
                     readRewards(tiers[i][g_GetActivtySearchTitle()], ":"));
    }
    // The showcase prizes come from the text of the activity itself and not from its entries; only
    // the first two have a place.
    const std::vector<Reward> prizes = readRewards(mydb_huodongzhu_tbl[contest]["活动内容描述|text1"], ":");
    for (int i = 0; i < 2; ++i) {
      showIf(i < std::ssize(prizes), nth("showcase1", i));
      if (i >= std::ssize(prizes)) continue;
      CItemIcon& icon = iconIn(widget(nth("showcase1", i)));
      icon.setItemData(prizes[i].itemId, prizes[i].count);
      // The icon gives up its own touches, as a tap on the showcase is to open the preview.
      icon.setTouchable(false);
      showGlow(widget(nth("showcase1", i)), i == 0 ? 45124 : 45125);  // a gold and a silver effect
      onTap(nth("showcase1", i), [item = prizes[i].itemId, i] { PushUI(preview.open(item, i + 1)); });
    }
  }

  void standingTold(const std::string& text) {
    // The sign of the rank tells the two kinds of rows apart: 12 is the player in place 12, while
    // -12 says that the hero is in place 12, and 0 that the hero is unranked.
    for (const Record& row : readRecords(text)) {
      const int rank = std::atoi(row["rank"].c_str());
      const std::int64_t ingots = amountTold(std::atoll(row["SumYB"].c_str()));
      // atoi() turns an empty text into 0, so without this test a row that lacks a rank would
      // overwrite the hero's own standing.
      if (row["rank"].empty()) continue;
      if (rank > 0) standing[rank] = {rank, shownPlayer(row["RoleName"]), ingots};
      else own = {countOf(-std::int64_t{rank}), "", ingots};
    }
    drawStanding();
  }

  void drawStanding() const {
    const ActivityDetailRecord* const record = ActivityInfo->detail(goals);
    const std::int64_t ingots = own.ingots || !record ? own.ingots : record->dbindexvalue;  // the service may not list the hero
    std::int64_t gap = 0, least = 0;
    // A ranked hero is compared with the place directly above, an unranked one with the last place
    // known. For the first place, the search for rank 0 finds nothing, and the gap stays 0.
    const auto above = own.rank ? standing.find(own.rank - 1) : standing.empty() ? standing.end() : std::prev(standing.end());
    constexpr int onTop = 10;
    // The gap is what it takes to pass the other player by 10 ingots: against 5000, a hero with
    // 4200 needs 5000 - 4200 + 10 = 810. It is never shown below 0.
    if (above != standing.end()) gap = std::max<std::int64_t>(0, above->second.ingots - ingots + onTop);
    // The tier that includes the hero's rank, with both ends counted, supplies the minimum. It
    // stays 0 for an unranked hero or a rank outside the tiers.
    for (const TableRow tier : entriesOf(contest))
      if (own.rank && own.rank >= tier["关键字1|key1"] && own.rank <= tier["关键字2|key2"]) least = tier["文字2|text2"];
    write("own rank", "我的排名：" + (own.rank ? std::to_string(own.rank) : "未上榜"));
    write("summary",
          yellow("领取当前名次最低元宝为" + std::to_string(least) + "元宝，") + white("已充值") + yellow(std::to_string(ingots)) +
              white("元宝，距离上一名还差") + yellow(std::to_string(gap) + "元宝。"),
          Align::right);
    for (int i = 0; i < named; ++i) {
      // A place that has not been reported is replaced by an empty Place, so it reads as vacant.
      const auto found = standing.find(i + 1);
      write(nth("holder1", i), white((found == standing.end() ? Place() : found->second).holder()));
    }
    std::vector<Place> all;
    // The map is ordered by its key, so the list runs from the best rank down without sorting.
    for (const auto& [rank, place] : standing) all.push_back(place);
    list("standing").renew<PlaceRow>(all, {.gap = 6});
  }

  void drawGoals() {
    const ActivityDetailRecord* const record = ActivityInfo->detail(goals);
    // Until the detail has arrived, the goals are drawn from the empty data for this activity.
    // Without goals, offers stays empty and both panels are hidden.
    if (goals) offers = record ? g_OprateCellData(*record) : g_OprateCellData_Empty(goals);
    bool waits = false;
    for (int i = 0; i < 2; ++i) {
      const bool there = i < std::ssize(offers);  // there may be a ranking without goals
      showIf(there, nth("goal1", i));
      if (!there) continue;
      const ActivityCellRecord& goal = offers[i];
      // This one value governs the button and the dot, so a goal that has been claimed has
      // neither, even if its can is still set.
      const bool can = goal.can && !goal.get;
      write(nth("target1", i), white22("达标奖：累计充值达到") + green(goal.row()["关键字1|key1"]) + white22("元宝"));
      g_InitItemCell(*this, {.slots = inRow(nth("gift1", places * i), places), .scale = 0.8f}, rewardsOf(goal));
      write(nth("caption1", i), goal.get ? "已领取" : "可领取");
      grey(nth("claim1", i), !can);
      showIf(can, nth("dot1", i));
      waits |= can;
    }
    // The second tab holds the goals, and its dot tells of an open claim while the first tab is
    // shown.
    tabs.dot(1, waits);
    // The detail may just have arrived, so the time is written now and not only at the next tick.
    tellTime();
  }

  void tellTime() const {
    const ActivityDetailRecord* const record = ActivityInfo->detail(goals);
    write("time left", record ? timeLeftOf(*record) : "", Align::right);
  }

  static constexpr int named = 3;          // places whose holders are named beside their prizes
  static constexpr int places = 6;         // for the prizes of a row
  int contest = 0, goals = 0;              // the main ids of the two activities; 0: not open
  std::vector<ActivityCellRecord> offers;  // the rewards for the goals
  // The key is the rank, counted from 1; the hero's own row goes to own instead.
  std::map<int, Place> standing;
  Place own;
  Means means{Means::ingots};
  Tabs tabs{*this, "tabs", {"充值排行奖励", "参与及达标奖励"}, [this](int tab) { openTab(tab); }};
};

Slot<Anniversary> page;
const ActivityIcon icon{ActivityMenu::AnniversaryRank, HudIcon::anniversaryRanking, [] { return page.open(); }};

}  // namespace
