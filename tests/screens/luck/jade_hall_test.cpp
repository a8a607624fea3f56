/*
 * Checks the jade pages, which have two sources: the pool and its winners come as text from a web
 * service, the chests and the player's part from the state of the activity and messages. answer()
 * puts a fixed text in place of the service and asks for it at once, so a new answer can also
 * arrive while a page is open. Periods that need other tables have a fixture of their own, since
 * the tables must be written before the practice world is entered.
 */
#include "screens/jade_hall.h"
#include "activity_pages.h"
#include "engine/http.h"
#include "proto/activities.pb.h"
#include "state/treasure_bowl.h"

namespace {

constexpr Tag total = "total", prize = "prize", chests = "chests", part = "part", winnerList = "winners";

struct JadeHall : ActivityPages {
  JadeHall() { open(181, ActivityMenu::NewYear); }
  void answer(std::string text) {
    answerLocally("GetInfo/AllJinyuRet.php", [text](const HttpRequest&) { return text; });
    GetJinYuData_ByPhp();
    pass(0.2f);
  }
  static std::string says(Tag tag) { return words(page("Activity_Jinyu"), tag); }
  static NodeRef chest(int number) { return page("Activity_Jinyu").find(chests)->children()[number - 1]; }
};

TEST_F(JadeHall, TellsWhatTheServiceSaysAndNothingElse) {
  // The entry with key -1 holds the running pool. The prize is a tenth of it, rounded: 12345 gives
  // 1235.
  answer(R"([{"key": -1, "total": 12345}])");
  EXPECT_EQ(says(total), "12345");
  EXPECT_EQ(says(prize), "1235");
  // None of these is a list, so the last known figure stays. An empty list, in contrast, is a
  // proper answer and sets the pool to 0.
  for (const char* nothing : {"", "0", "nil", "<html>502</html>"}) {
    answer(nothing);
    EXPECT_EQ(says(total), "12345") << nothing;
  }
  answer("[]");
  EXPECT_EQ(says(total), "0") << "a new pool has begun";
}

TEST_F(JadeHall, AChestIsClaimedOnce) {
  constexpr Tag dot = "chest dot", claimed = "claimed", box = "chest";
  EXPECT_TRUE(chest(1)->find(dot)->onScreen());
  tap(*chest(1)->find(box));
  EXPECT_TRUE(reads("消耗10金玉可领取"));
  tap("领取奖励");
  pass(0.2f);
  EXPECT_FALSE(isOpen("Jinyu_Reward"));
  EXPECT_TRUE(chest(1)->find(claimed)->onScreen());
  EXPECT_EQ(CornucopiaInfo->curgoldjade, 50);
  EXPECT_FALSE(chest(1)->find(dot)->onScreen());
  for (const int number : {1, 5}) {  // a claimed chest, and one that can't be reached yet
    tap(*chest(number)->find(box));
    const NodeRef button = findScreen("Jinyu_Reward")->root()->find("claim");
    // The claimed chest hides the button; the one out of reach shows it but doesn't let it be
    // touched.
    EXPECT_EQ(button->visible(), number == 5);
    EXPECT_FALSE(button->onScreen() && button->touchable());
    findScreen("Jinyu_Reward")->close();
  }
}

// The details of the next periods arrive before the list of activities contains them.
struct NextJadeHall : Client {
  NextJadeHall() {
    std::ostringstream table, entries;
    // The new rows are added to a copy of the shipped table, so the period that is running at the
    // start keeps its five chests.
    table << std::ifstream(RESOURCES "/tables/huodongzhu.csv").rdbuf()
          << "990,金玉满堂,9,181,0,0,0,99\n991,金玉满堂,9,181,0,0,0,99\n";
    write("tables/huodongzhu.csv", table.str());
    entries << std::ifstream(RESOURCES "/tables/huodongzi.csv").rdbuf();
    // All seven entries, 99101 to 99107, belong to period 991. Period 990 gets none, and the page
    // must then show no chests instead of keeping the old ones.
    for (int chest = 1; chest <= 7; ++chest) entries << 99'100 + chest << ",991," << chest << ",,," << chest << "0000\n";
    write("tables/huodongzi.csv", entries.str());
    enterPracticeWorld();
  }
};
TEST_F(NextJadeHall, MayHaveOtherChests) {
  ASSERT_TRUE(g_OpenActivityPanel(ActivityMenu::NewYear, 181));
  pass(0.3f);
  const auto count = [] { return findScreen("Activity_Jinyu")->root()->find(chests)->children().size(); };
  EXPECT_EQ(count(), 5u);
  for (const auto& [next, shown] : {std::pair(990, 0u), {991, 5u}}) {  // seven chests would cover the tabs
    // Taken out of the running activities first, so that the page learns of the period from its
    // details alone.
    ActivityInfo->running.erase(next);
    activitiesChanged();
    ActivityInfo->details[next] = {.subid = next};
    activityDetailTold(next);
    EXPECT_EQ(count(), shown) << next;
  }
  problems.clear();  // this period has no chests yet
}

TEST_F(JadeHall, WinnersComeInPairs) {
  // Two keys make one period: 1 and 2 fill the first row, 3 begins the second, whose other place
  // stays open. The entry with -1 in between mustn't shift them, and a total may be text or a
  // number.
  answer(R"([{"key": 1, "total": "6800", "value": "甲", "count": 34}, {"key": -1, "total": 5},
             {"key": 2, "value": "乙", "count": 35}, {"key": 3, "total": "9600", "value": "丙", "count": 48}])");
  tap(*page("Activity_Jinyu").find(winnerList));
  const auto period = [](int number, Tag line) { return words(row("Activity_Jinyu_WinList", number - 1, "periods"), line); };
  EXPECT_EQ(period(1, "prize"), "6800");
  EXPECT_EQ(period(1, "winner1"), "乙获得35");
  EXPECT_EQ(period(2, "winner0"), "丙获得48");
  EXPECT_EQ(period(2, "winner1"), "尚未产生获得结算时间未到");
  answer(R"([{"key": 1, "total": "7200", "value": "丁", "count": 36}])");
  EXPECT_EQ(period(1, "winner0"), "丁获得36") << "an answer that comes while he reads";
  // Nothing has been told for the third period, so its row says that it isn't settled yet.
  EXPECT_EQ(period(3, "prize"), "结算时间未到");
}

TEST_F(JadeHall, WhoHasGainedEnoughJadeTakesPart) {
  // The limit lies at 100 jade gained, and 99 is the last figure below it.
  for (const auto& [jade, state] : {std::pair{99, "未参与"}, {100, "已参与"}}) {
    activities::TreasureBowl bowl;
    bowl.set_totalgoldjade(jade);
    tell(bowl);
    EXPECT_EQ(says(part), std::string("我的参与状态：") + state);
  }
}

}  // namespace
