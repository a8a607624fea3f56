// Lives through every activity, from its first day to its last.
#include "state/activities.h"

#include <set>

#include "base/calendar.h"
#include "base/server_clock.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "state/activity_types.h"
#include "state/shop.h"

namespace {

// Each test instance takes the activities whose menu number modulo this equals its parameter, so
// with 2 one handles the even menus and the other the odd ones.
constexpr int shares = 2;  // which run side by side

class EveryActivity : public Client, public testing::WithParamInterface<int> {
 protected:
  EveryActivity() {
    PracticeCharacter hero{.id = 1, .name = "青衫客"};
    hero.grown["activities"][0] = today() + 2;  // all of them begin today
    practiceAccounts()["visitor"].characters.emplace(1, hero);
    enterPracticeWorld();
  }

  static void passFrames(int count, float seconds = 0.05f) {
    for (int frame = 0; frame < count; ++frame) passFrame(seconds);
  }
  // Moves the clock by the difference to the day before and remembers the new day in the same
  // step, so going from day 7 to 14 adds seven days and the first call, from 1 to 1, adds nothing.
  void comeBackOn(int wanted) {
    useTestClock(static_cast<double>(server.time()) + (wanted - std::exchange(day, wanted)) * 24 * 60 * 60);
    passFrames(12, 0.1f);
  }
  // He spares no expense.
  static void payAndSpend() {
    constexpr int thousandYuan = 9, much = 10'000;
    paymentWanted({thousandYuan, 1000});
    // The payment has to be served before the expense, which is only possible with the ingots at
    // hand.
    passFrames(2);
    EXPECT_TRUE(spend(*player, {{ingots, much}}));
    passFrames(2);
  }

  std::vector<int> withDots() const {
    std::vector<int> found;
    for (const auto& [mainId, activity] : ActivityInfo->running) {
      const bool isOurs = static_cast<int>(menuOf(mainId)) % shares == GetParam();
      const bool isForOneLook = pageTypeOf(mainId) == PageType::sevenDayPurchase;
      if (isOurs && !isForOneLook && !entriesOf(mainId).empty() && ActivityInfo->hasDot(mainId)) found.push_back(mainId);
    }
    return found;
  }
  // Gives an empty list as long as no detail has arrived, so callers can loop without asking.
  static std::vector<ActivityCellRecord> offers(int mainId) {
    const ActivityDetailRecord* const detail = ActivityInfo->detail(mainId);
    return detail ? g_OprateCellData(*detail) : std::vector<ActivityCellRecord>();
  }

  std::string inWords(int mainId, const TableRow& entry = {}) const {
    return std::string(mydb_huodongzhu_tbl[mainId]["活动名称"]) + " (" + std::to_string(mainId) + ") on day " + std::to_string(day) +
           (entry ? ", entry " + entry["子条目|subId"] : "");
  }

  // Once in its time.
  void takeWhatIsNew() {
    const std::vector<int> promising = withDots();
    for (const int mainId : promising) askAgain(mainId);
    passFrames(3);
    std::vector<ActivityCellRecord> taken;
    for (const int mainId : promising) {
      EXPECT_TRUE(ActivityInfo->hasDot(mainId)) << inWords(mainId) << " has a dot, and nothing behind it";
      // Inserting comes last in the condition, so only offers that can be claimed enter `had`, and
      // an entry that comes back later isn't claimed twice.
      for (const ActivityCellRecord& offer : offers(mainId))
        if (offer.can && !offer.get && had.insert(offer.id).second) {
          claim(offer);
          taken.push_back(offer);
        }
      passFrames(1);
    }
    passFrames(2);
    // Offers are read anew after the claims. An entry that can still be claimed passes only if it
    // is marked as had or its count of awards has risen.
    for (const ActivityCellRecord& before : taken)
      for (const ActivityCellRecord& now : offers(before.mainid))
        if (now.id == before.id && now.can) {  // else he has spent on another one what it takes
          EXPECT_TRUE(now.get || now.nAwardedTime > before.nAwardedTime) << inWords(now.mainid, now.row()) << " offers what can't be had";
        }
  }

  // Looks only at activities whose duration equals the current day, so one that lasts 10 days is
  // checked only if 10 is among the days of the test. Activities of which nothing was had are
  // passed over, and entries with a price are excused.
  void lookBackAtWhatEnds() const {
    for (const auto& [mainId, detail] : ActivityInfo->details) {
      const std::vector<TableRow>& entries = entriesOf(mainId);
      const auto wasHad = [this](const TableRow& entry) { return had.contains(entry.key()); };
      const bool isForOneGuild = pageTypeOf(mainId) == PageType::siegeRewards;
      if (detail.duretime != day || isForOneGuild || std::ranges::none_of(entries, wasHad)) continue;
      for (const TableRow& entry : entries)
        EXPECT_TRUE(wasHad(entry) || !exchangeCosts(entry).empty()) << inWords(mainId, entry) << " was out of reach all the time";
    }
  }

  int day = 1;
  std::set<int> had;  // entries
};

TEST_P(EveryActivity, HasWhatItPromisesFromItsFirstDayToItsLast) {
  // On each day the payment comes before the claims that depend on it, and the look back comes
  // last, when `had` includes that day.
  for (const int next : {1, 2, 3, 4, 5, 6, 7, 14}) {  // few last longer than a week
    comeBackOn(next);
    payAndSpend();
    takeWhatIsNew();
    lookBackAtWhatEnds();
  }
  // `had` belongs to one instance, so each share must reach more than a hundred entries by itself.
  EXPECT_GT(had.size(), 100u);
}
INSTANTIATE_TEST_SUITE_P(By, EveryActivity, testing::Range(0, shares));

}  // namespace
