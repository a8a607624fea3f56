/*
 * Drives the sign-in screens in the practice world and checks what they show against
 * kingSignRecord. A test either plays from the state the practice world starts with, or calls
 * tell() to send a record for a chosen day and then open() to show the menu. Days count from zero
 * in a period of thirty, so the last one is day 29. The calls of pass() give messages and screens
 * the time they need before a check.
 */
#include "screens/signin/signin.h"
#include "base/server_clock.h"
#include "client.h"
#include "player.h"
#include "proto/activities.pb.h"
#include "proto/games.pb.h"
#include "state/activities.h"
#include "state/items.h"
#include "state/king_sign.h"

namespace {

// The order is that of the tiers: TiersFollowFromWhatWasRecharged uses one index for these tags
// and for the expected words.
constexpr Tag status[] = {"tier status1", "tier status2", "tier status3"}, signButton = "sign";

struct SignIn : Client {
  SignIn() { enterPracticeWorld(); }
  void open() {
    send_msg_28_17(ActivityMenu::KingSign);
    pass(0.5f);
  }
  // Sets the begin of the period so that now is 100 seconds into the given day: for today = 12 it
  // began 12 * 86400 + 100 seconds ago. Days that the map leaves out are not sent at all.
  void tell(int today, std::map<int, KingSignDay> days) {
    games::KingSign all;
    all.set_ubegintime(static_cast<std::uint32_t>(server.time() - today * 86'400 - 100));
    for (const auto& [day, state] : days) {
      auto& entry = *all.add_days();
      entry.set_day(day);
      entry.set_ncharge(state.nCharge);
      entry.set_nsignlev(state.nSignlev);
    }
    player->reply(all);
    pass(0.1f);
  }
};

TEST_F(SignIn, PointsExpireWithTheirPeriod) {
  constexpr int daysLeft = 18, forADay = 10;
  // If he had no more than one day's points, the last check could pass although nothing had
  // expired.
  ASSERT_GT(kingSignRecord->nTotalJifen, forADay);
  useTestClock(server.clock() + daysLeft * 86'400);
  pass(3);
  EXPECT_EQ(kingSignRecord->nTotalJifen - kingSignRecord->nUsedJifen, forADay) << "for the first day of the next one";
}

TEST_F(SignIn, AMissedDayIsMadeUpForWithCards) {
  constexpr int missed = 8, card = 802411;
  open();
  tap("积分商城");
  pass(0.3f);
  tap(Tag("exchange"));
  EXPECT_TRUE(reads("是否消耗20签到积分兑换该道具？"));
  tap("确 定");
  pass(0.4f);
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(card), 1);
  EXPECT_EQ(kingSignRecord->nUsedJifen, 20);
  tap("每日签到");
  pass(0.3f);
  tap(*withWords("补签", *findScreen("Activity_KingSign_Sign")->root()));
  ASSERT_TRUE(isOpen("KingSign_Supplement"));
  EXPECT_TRUE(reads("1张"));
  pass(0.1f);
  // The way leads from the silver caption to its parent, so that the button found belongs to that
  // row.
  const Node* row = withWords("白银签到", *findScreen("KingSign_Supplement")->root());
  tap(*row->parent()->find(Tag("sign")));
  tap("确 定");
  pass(0.3f);
  EXPECT_EQ(kingSignRecord->day(missed).nSignlev, silverSign);
  EXPECT_TRUE(reads("0张"));
  EXPECT_FALSE(shown(signButton)->touchable()) << "no other tier for the same day";
}

TEST_F(SignIn, CardsBearTheNameThatTheTableGivesThem) {
  std::string items = readFile("tables/item_base.csv").value();
  const std::string ours = "802411,补签卡,";
  // The row must be there: otherwise find() gives npos and replace() throws. The commas make the
  // whole name match, not a part of it.
  items.replace(items.find(ours), ours.size(), "802411,回签令,");
  write("tables/item_base.csv", items);
  addUpdates(folder);  // the table is read again
  PushUI(UI_KingSign_Supplement(3, 1501));
  EXPECT_TRUE(reads("我的回签令："));
  EXPECT_TRUE(reads("回签令可白银签到"));
  EXPECT_TRUE(reads("回签令可在积分商城中兑换"));
  EXPECT_FALSE(reads("补签卡"));
}

TEST_F(SignIn, TheIconShinesForWhatWaitsWhenHeComes) { EXPECT_TRUE(ActivityInfo->hasDot(ActivityMenu::KingSign)); }

TEST_F(SignIn, TheIconShinesForTabsThatAreThere) {
  constexpr int finalDays = 1504, dotOfIcon = 16016;
  // The server calls the tab open and dotted both times, and only the day differs. The tab exists
  // from day 24, so the icon shines on day 25 but not on day 12.
  for (const int today : {12, 25}) {
    tell(today, {});
    activities::ActivityList list;
    list.set_menu(static_cast<int>(ActivityMenu::KingSign));
    auto& activity = *list.add_rows();
    activity.set_subid(finalDays);
    activity.set_isopen(true);
    activity.set_hasdot(true);
    player->reply(list);
    pass(0.1f);
    EXPECT_EQ(findScreen("TopBar")->root()->find(dotOfIcon)->visible(), today == 25) << today;
  }
}

TEST_F(SignIn, EveryPageTellsWhatIsLeftOfTheThirtyDays) {
  tell(12, {});
  open();
  // Day 12 is the thirteenth of the thirty, which leaves 17.
  for (const char* tab : {"每日签到", "连续签到", "积分商城"}) {
    tap(tab);
    pass(0.3f);
    EXPECT_TRUE(reads("17天")) << tab;
  }
  findScreen("Activity_KingSign_Main")->close();
  games::KingSign unknown;
  unknown.set_ubegintime(0);
  player->reply(unknown);
  open();
  EXPECT_FALSE(reads("本期签到积分即将过期")) << "nobody knows when it ends";
}

TEST_F(SignIn, TheLastDaysHaveTheirOwnTab) {
  tell(23, {});
  open();
  EXPECT_FALSE(reads("月末签到"));
  findScreen("Activity_KingSign_Main")->close();
  tell(24, {});
  open();
  EXPECT_TRUE(isOpen("Activity_KingSign_BackSign"));
  findScreen("Activity_KingSign_Main")->close();
  EXPECT_FALSE(reads("本期签到积分即将过期"));
  tell(27, {});
  open();
  EXPECT_TRUE(reads("本期签到积分即将过期"));
}

TEST_F(SignIn, ANewPeriodKnowsNothingOfTheOneBefore) {
  std::map<int, KingSignDay> all;
  for (int day = 0; day < 30; ++day) all[day] = {2000, kingSign};
  tell(29, all);
  // The old record had day 1 signed as king. This one begins at another time and doesn't list day
  // 1, so nothing of it may remain.
  tell(1, {{0, {100, silverSign}}});
  games::KingSign news;  // a message that only contains what has changed
  auto& today = *news.add_days();
  today.set_day(1);
  today.set_ncharge(50);
  player->reply(news);
  pass(0.1f);
  EXPECT_EQ(kingSignRecord->day(0).nSignlev, silverSign);
  EXPECT_EQ(kingSignRecord->day(1).nCharge, 50);
  EXPECT_EQ(kingSignRecord->day(1).nSignlev, notSigned) << "he may still make up for it";
}

TEST_F(SignIn, TiersFollowFromWhatWasRecharged) {
  struct {
    int charged;
    std::array<const char*, 3> says;
  } const cases[] = {{0, {"未达标", "未达标", "未达标"}},
                     {100, {"已达标", "未达标", "未达标"}},
                     {500, {"已超越", "已达标", "未达标"}},
                     {2000, {"已超越", "已超越", "已达标"}}};
  tell(5, {});
  // Opened once, before the loop, so the popup has to follow each record that arrives while it is
  // shown.
  PushUI(UI_KingSign_RewardShow(5));
  for (const auto& [charged, says] : cases) {
    tell(5, {{5, {charged, 1}}});
    for (std::size_t tier = 0; tier < says.size(); ++tier) EXPECT_EQ(text(status[tier]), says[tier]) << charged;
    EXPECT_EQ(shown(signButton)->touchable(), charged < 2000);
  }
  // The begin moves back by a day, which makes day 5 yesterday.
  tell(6, {});
  pass(1.2f);
  EXPECT_FALSE(isOpen("KingSign_RewardShow")) << "that day is over";
}

}  // namespace
