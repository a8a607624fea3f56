/*
 * Plays the appraisal page in the practice world: a test taps a button or has the practice player
 * answer with a message, lets time pass, and then reads the screen and the global state. The
 * fixture opens the page in its constructor. tell() already waits a moment after its message, so
 * checks can follow it directly.
 */
#include "state/dragon_appraisal.h"
#include "draws.h"
#include "practice/belongings.h"
#include "proto/activities.pb.h"
#include "proto/wheels.pb.h"

namespace {

struct AppraisalPage : Draws {
  AppraisalPage() : Draws(ActivityMenu::HuntDragon) {}
  static constexpr Tag once = "appraise0", tenTimes = "appraise1", exchange = "exchange";
  static constexpr int price = 804202;  // the item that the exchange costs
};

TEST_F(AppraisalPage, TakesIngotsAndAChance) {
  const std::int64_t before = ingots();
  const int made = g_HuntDragon_Info->nTotalTime;
  tap(tenTimes);
  EXPECT_TRUE(reads("是否消耗800元宝和10次鉴宝机会进行鉴宝？"));
  tap("确 定");
  pass(0.3f);
  EXPECT_TRUE(reads("恭喜获得"));
  EXPECT_EQ(g_HuntDragon_Info->nTotalTime, made + 10);
  EXPECT_EQ(ingots(), before - 800);
}

TEST_F(AppraisalPage, TenTimesNeedTenChances) {
  // Nine is one short of a batch: the batch is refused without a question, while a single
  // appraisal still gets as far as its question.
  wheels::Appraisal state;
  state.set_nplaytime(9);
  tell(state);
  tap(tenTimes);
  pass(0.1f);
  EXPECT_TRUE(reads("鉴宝次数不足"));
  EXPECT_FALSE(isOpen("CommonTipBox4"));
  tap(once);
  EXPECT_TRUE(reads("是否消耗88元宝和1次鉴宝机会进行鉴宝？"));
}

TEST_F(AppraisalPage, ItsExchangeIsOpenOnce) {
  constexpr Tag dot = "exchange dot";
  wheels::Appraisal noChances;
  tell(noChances);
  for (const auto& [can, had] : {std::pair(false, false), {true, false}, {true, true}}) {
    activities::ActivityDetail detail;
    detail.set_subid(3801);
    // The exchange is bit 1, so 3 opens it and 1 leaves it shut; a 2 in the awarded bits marks it
    // as used.
    detail.set_canawardbit(can ? 3 : 1);  // the first entry only holds values of the activity
    detail.set_awardedbit(had ? 2 : 0);
    tell(detail);
    const bool open = can && !had;
    EXPECT_EQ(shown(exchange)->touchable(), open);
    EXPECT_EQ(shows(dot), open);
    EXPECT_EQ(ActivityInfo->hasDot(ActivityMenu::HuntDragon), open);
  }
}

TEST_F(AppraisalPage, TheServersWordCountsUntilItsRecordIsThere) {
  tell(wheels::Appraisal());  // no appraisals are left
  // With the records gone, the dot can follow nothing but the row in the list.
  ActivityInfo->details.clear();
  for (const bool waits : {true, false}) {
    activities::ActivityList list;
    list.set_menu(static_cast<int>(ActivityMenu::HuntDragon));
    auto& row = *list.add_rows();
    row.set_subid(3801);
    row.set_isopen(true);
    row.set_hasdot(waits);
    tell(list);
    EXPECT_EQ(ActivityInfo->hasDot(ActivityMenu::HuntDragon), waits);
  }
}

TEST_F(AppraisalPage, ItsExchangeOpensWithWhatWasWon) {
  player->on<wheels::Appraise>([](const auto&) {
    reward(*player, {{price, 10}});
    wheels::Appraised won;
    won.add_prizes()->set_itemid(price);
    player->reply(won);
  });
  EXPECT_FALSE(able(shown(exchange)));
  tap(once);
  tap("确 定");
  pass(1.3f);
  EXPECT_TRUE(able(shown(exchange)));
}

}  // namespace
