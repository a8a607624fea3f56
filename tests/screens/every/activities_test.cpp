// Plays every activity from its first day to its last.
#include "state/activities.h"

#include <set>

#include "base/calendar.h"
#include "base/server_clock.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "promises.h"
#include "state/activity_types.h"
#include "state/fighting.h"
#include "state/shop.h"

namespace {

constexpr int shares = 5;  // parts that run in parallel

// Activities are divided by their menu: number 12 leaves 2 when divided by 5, so it belongs to
// share 2. Activities of the same menu stay in one share.
class EveryActivity : public Promises, public testing::WithParamInterface<int> {
 protected:
  // The account needs its character before the world is entered, because the login reads it from
  // there.
  EveryActivity() {
    PracticeCharacter hero{.id = 1, .name = "青衫客"};
    hero.grown["activities"][0] = today() + 2;  // all activities begin today
    hero.slots[1] = 2000;                       // room for everything that the hero gains
    practiceAccounts()["visitor"].characters.emplace(1, hero);
    enterPracticeWorld();
  }

  static void passFrames(int count, float seconds = 0.05f) {
    for (int frame = 0; frame < count; ++frame) passFrame(seconds);
  }
  // Moves the clock by the difference between the wanted day and the last one, since std::exchange
  // returns the old day while it stores the new one. From day 7 to 14, that adds 7 * 24 * 60 * 60
  // = 604800 seconds. The first call, for day 1, adds nothing.
  void comeBackOn(int wanted) {
    useTestClock(static_cast<double>(server.time()) + (wanted - std::exchange(day, wanted)) * 24 * 60 * 60);
    passFrames(12, 0.1f);
  }
  // The player spends a lot, and the hero fights much.
  static void payAndFight() {
    constexpr int thousandYuan = 9, much = 10'000, boss = 30301;
    for (int kills = 0; kills < 4; ++kills) player->slays(boss);
    paymentWanted({thousandYuan, 1000});
    passFrames(2);
    EXPECT_TRUE(spend(*player, {{ingots, much}}));
    passFrames(2);
  }

  // Returns a list of its own, so callers can claim and ask again while they go through it.
  std::vector<int> withDots() const {
    std::vector<int> found;
    for (const auto& [mainId, activity] : ActivityInfo->running) {
      const bool isOurs = static_cast<int>(menuOf(mainId)) % shares == GetParam();
      const bool isForOneLook = pageTypeOf(mainId) == PageType::sevenDayPurchase;
      if (isOurs && !isForOneLook && !entriesOf(mainId).empty() && ActivityInfo->hasDot(mainId)) found.push_back(mainId);
    }
    return found;
  }
  static std::vector<ActivityCellRecord> offers(int mainId) {
    const ActivityDetailRecord* const detail = ActivityInfo->detail(mainId);
    return detail ? g_OprateCellData(*detail) : std::vector<ActivityCellRecord>();
  }

  std::string inWords(int mainId, const TableRow& entry = {}) const {
    return std::string(mydb_huodongzhu_tbl[mainId]["活动名称"]) + " (" + std::to_string(mainId) + ") on day " +
           std::to_string(day) + (entry ? ", entry " + entry["子条目|subId"] : "");
  }

  // Opens each tab with a dot, and checks that it has a button.
  void followDots() {
    // Several activities can share a menu, and the set has it opened once.
    std::set<ActivityMenu> menus;
    for (const int mainId : withDots()) menus.insert(menuOf(mainId));
    for (const ActivityMenu menu : menus)
      for (const std::string& tab : openAt(menu)) {
        closeAll();
        EXPECT_TRUE(leadsOn([&] { openAt(menu, tab); }, isTabOfHub)) << tab << " has a dot on day " << day << ", and no button";
        ++followed;
        halt();
        closeAll();
      }
    // Following a button can already bring a reward. It is noted here, so that takeWhatIsNew()
    // doesn't claim it again and lookBackAtWhatEnds() counts it as reached.
    for (const auto& [mainId, detail] : ActivityInfo->details)
      for (const ActivityCellRecord& offer : g_OprateCellData(detail))
        if (offer.get || offer.nAwardedTime) had.insert(offer.id);
  }
  static Ref<List> tabsOfHub() { return G_UILayer().find<List>("tabs"); }
  static bool isTabOfHub(const NodeRef& button) { return tabsOfHub() && button->isBelow(*tabsOfHub()); }
  // Returns the tabs with dots. A single page counts as a tab without a name.
  static std::vector<std::string> openAt(ActivityMenu menu, const std::string& wanted = "") {
    send_msg_28_17(menu);
    passFrames(4);
    const Ref<List> tabs = tabsOfHub();
    // The nameless tab makes followDots() visit a single page once, too.
    if (!tabs) return {""};
    std::vector<std::string> lit;
    for (int row = 0; row < tabs->count(); ++row) {
      // Scrolls to the row and lets a frame pass before the tab is read, because a tab further
      // down may not be laid out yet.
      tabs->toRow(row);
      passFrames(1);
      const NodeRef tab = tabs->at(row);
      const std::string name = tab->find<Label>("tab name")->text();
      if (name == wanted) tab->find("tab")->tap();
      if (hasDot(*tab)) lit.push_back(name);
    }
    passFrames(2);
    return lit;
  }

  // Takes each offer once during the activity.
  void takeWhatIsNew() {
    // The list is made before the server is asked again. A dot that goes out with the fresh answer
    // had nothing behind it, and fails below.
    const std::vector<int> promising = withDots();
    for (const int mainId : promising) askAgain(mainId);
    passFrames(3);
    for (const int mainId : promising)
      EXPECT_TRUE(ActivityInfo->hasDot(mainId)) << inWords(mainId) << " has a dot, and nothing behind it";
    std::vector<ActivityCellRecord> taken;
    for (const int mainId : promising) {
      // The insertion comes last in the condition, so an offer that can't be taken yet isn't noted
      // and gets its chance on a later day.
      for (const ActivityCellRecord& offer : offers(mainId))
        if (offer.can && !offer.get && had.insert(offer.id).second) {
          claim(offer);
          taken.push_back(offer);
        }
      passFrames(1);
    }
    passFrames(2);
    for (const ActivityCellRecord& before : taken)
      for (const ActivityCellRecord& now : offers(before.mainid))
        if (now.id == before.id && now.can) {  // otherwise, the price was already spent on another offer
          // An offer that can be had several times may stay open. Then its counter has to rise,
          // for example from 0 to 1.
          EXPECT_TRUE(now.get || now.nAwardedTime > before.nAwardedTime)
              << inWords(now.mainid, now.row()) << " offers what can't be had";
        }
  }

  // Looks at activities whose duretime equals the present day, so one of 7 days is judged on day
  // 7. If none of its entries was had, it is passed over.
  void lookBackAtWhatEnds() const {
    for (const auto& [mainId, detail] : ActivityInfo->details) {
      const std::vector<TableRow>& entries = entriesOf(mainId);
      const auto wasHad = [this](const TableRow& entry) { return had.contains(entry.key()); };
      const bool isForOneGuild = pageTypeOf(mainId) == PageType::siegeRewards;
      if (detail.duretime != day || isForOneGuild || std::ranges::none_of(entries, wasHad)) continue;
      // Entries with a price are excused, as the hero may have spent it on another one.
      for (const TableRow& entry : entries)
        EXPECT_TRUE(wasHad(entry) || !exchangeCosts(entry).empty()) << inWords(mainId, entry) << " was out of reach all the time";
    }
  }

  int day = 1;
  int followed = 0;   // number of dots
  std::set<int> had;  // entries that were taken
};

TEST_P(EveryActivity, HasWhatItPromisesFromItsFirstDayToItsLast) {
  // The order matters: paying and fighting can light dots, dots are followed before claims put
  // them out, and the look back needs the claims of the same day.
  for (const int next : {1, 2, 3, 4, 5, 6, 7, 14}) {  // only few activities last longer than a week
    comeBackOn(next);
    payAndFight();
    followDots();
    takeWhatIsNew();
    lookBackAtWhatEnds();
  }
  // These limits keep a share from passing when hardly anything was offered. They hold for each
  // share by itself.
  EXPECT_GT(had.size(), 15u);
  EXPECT_GT(followed, 15);
}
INSTANTIATE_TEST_SUITE_P(By, EveryActivity, testing::Range(0, shares));

}  // namespace
