/*
 * Exchanges goods on the jade shop page and checks its limits, its question, the turn of the day
 * and the warning before the end. The tests open the page with ask, tap or hand over a message,
 * and let time pass before they read the labels, since an exchange shows only after its answer.
 */
#include "base/server_clock.h"
#include "lotteries.h"
#include "proto/activities.pb.h"

namespace {

using JadeShop = Lotteries;

TEST_F(JadeShop, JadeIsExchangedAfterAQuestionThatCanBeSilenced) {
  ask(ActivityMenu::JetShop);
  constexpr char shop[] = "Activity_JetShop";
  constexpr Tag button = "exchange", limit = "limit";
  EXPECT_EQ(words(row(shop, 0, "offers"), limit), "每日限购:5");
  EXPECT_EQ(words(row(shop, 1, "offers"), limit), "活动期限购:3");
  EXPECT_FALSE(row(shop, 2, "offers")->find(limit)->visible());
  row(shop, 1, "offers")->find(button)->tap();
  EXPECT_TRUE(reads("是否消耗黑玉*50、粗炼石*20兑换龙纹宝箱*1、升星石*5?"));
  tap("本次登录不再提示");
  tap("确 定");
  pass(0.2f);
  EXPECT_EQ(words(row(shop, 1, "offers"), limit), "活动期限购:2");
  EXPECT_EQ(text("value"), "460") << "what he has gained, with what he has spent";
  // No confirmation follows this tap, because the silence chosen at the second offer holds for the
  // first one too.
  row(shop, 0, "offers")->find(button)->tap();
  pass(0.2f);
  EXPECT_EQ(words(row(shop, 0, "offers"), limit), "每日限购:4");
}

TEST_F(JadeShop, AnotherDayBeginsWhileHeLooks) {
  ask(ActivityMenu::JetShop);
  constexpr char shop[] = "Activity_JetShop";
  row(shop, 0, "offers")->find("exchange")->tap();
  tap("确 定");
  pass(0.2f);
  EXPECT_EQ(words(row(shop, 0, "offers"), "limit"), "每日限购:4");
  // The clock goes from 16:00 to midnight in the operator's time zone, so the daily limit is 5
  // again.
  server.set(1'800'000'000 + 8 * 3600);
  pass(1.5f);
  EXPECT_EQ(words(row(shop, 0, "offers"), "limit"), "每日限购:5");
}

TEST_F(JadeShop, TheLastDayOfTheJadeShopIsAnnouncedOnce) {
  constexpr char warning[] = "黑玉即将清空，请注意及时兑换!";
  activities::ActivityDetail detail;
  detail.set_subid(2901);
  detail.set_duretime(7);
  player->on<activities::ActivityDetailRequest>([&](const auto&) { player->reply(detail); });
  const auto opensWarned = [&](int secondsLeft) {
    // Begin plus seven days is then exactly secondsLeft from now. With 86460 seconds left there is
    // no warning, with 86400 there is.
    detail.set_begintime(server.time() + secondsLeft - 7 * 86400);
    findScreen("Activity_JetShop")->close();
    ask(ActivityMenu::JetShop);
    return reads(warning);
  };
  EXPECT_FALSE(opensWarned(86400 + 60));
  EXPECT_TRUE(opensWarned(86400));
  tap("确 定");
  tell(detail);
  EXPECT_FALSE(reads(warning)) << "a later answer";
  EXPECT_TRUE(opensWarned(-60));
  tap("本次登录不再提示");
  tap("确 定");
  EXPECT_FALSE(opensWarned(60));
}

}  // namespace
