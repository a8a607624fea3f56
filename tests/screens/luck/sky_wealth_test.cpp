/*
 * Checks the Sky Wealth page: which of the daily draws is on, how many keys he has, when a join is
 * sent and who has won. The fixture keeps one activity message, wealth, which it gives as the
 * answer to both requests; tests change it and reopen the page or tell it anew. Joins are only
 * collected in joined, so keys and counts don't change by themselves. Two tests use the practice
 * world or the web service instead.
 */
#include "base/server_clock.h"
#include "lotteries.h"
#include "proto/activities.pb.h"
#include "proto/equipment.pb.h"
#include "state/items.h"

namespace {

using testing::ElementsAre;

// The clock shows 08:00 UTC on the third day, which is 16:00 in the operator's time zone.
class SkyWealth : public Lotteries {
 protected:
  static constexpr char screen[] = "ActivitySkyMoney";
  static constexpr Tag join = "join", drawTime = "draw time", keys = "keys", hint = "hint";

  SkyWealth() {
    wealth.set_subid(3301);
    wealth.set_duretime(7);
    // Two days and sixteen hours before 16:00 is midnight of the first day, in the operator's time
    // zone.
    wealth.set_begintime(1'800'000'000 - (2 * 24 + 16) * 3600);
    // Six days have a draw, though the activity lasts seven. On each of them 900 is worth three
    // keys.
    for (int day = 0; day < 6; ++day) wealth.add_infos()->set_value(900);
    player->on<activities::ActivityDetailRequest>([this](const auto&) { player->reply(wealth); });
    player->on<activities::ActivityClaim>([this](const activities::ActivityClaim& claim) {
      joined.push_back(claim.subid());
      player->reply(wealth);
    });
  }
  void openAt(int hoursLater) {
    findScreen(screen)->close();
    // The extra second puts the time just past the full hour: at 16:00:01 the draw at 23:00 is 6
    // hours and 59 full minutes away, and at 23:00:01 it is over.
    server.set(1'800'000'001 + hoursLater * 3600);
    ask(ActivityMenu::SkyMoney);
  }
  static std::string told(Tag label) { return words(page(screen), label); }
  activities::ActivityDetail wealth;
  std::vector<int> joined;
};

TEST_F(SkyWealth, EachDayHasADrawUntilElevenOfTheOperatorsEvening) {
  struct Case {
    int hoursLater;
    const char *draw, *keys, *third, *fourth;
  };
  const char *ended = "已结束", *runs = "正在进行", *comes = "尚未开始";
  // Seven hours on, the third draw has ended and the fourth hasn't begun. Eight hours on it is
  // midnight, and the fourth runs. Another 72 hours lead into the seventh day, which has no draw.
  for (const Case& one : {Case{0, "6时59分", "剩余财富钥匙：3", runs, comes},
                          {7, "本届已结束", "剩余财富钥匙：3", ended, comes},
                          {8, "22时59分", "剩余财富钥匙：3", ended, runs},
                          {8 + 72, "活动已全部结束", " ", ended, ended}}) {
    SCOPED_TRACE(one.hoursLater);
    openAt(one.hoursLater);
    EXPECT_THAT(told(drawTime), testing::StartsWith(one.draw));
    EXPECT_EQ(told(keys), one.keys);
    EXPECT_EQ(told("status3"), one.third);
    EXPECT_EQ(told("status4"), one.fourth);
  }
}

TEST_F(SkyWealth, AnOpenPageGoesOnToTheNextDay) {
  openAt(7);
  press(screen, join);
  EXPECT_TRUE(reads("本次活动已结束"));
  server.set(1'800'000'000 + 8 * 3600);
  pass(1.5f);
  EXPECT_EQ(told("status4"), "正在进行");
  press(screen, join);
  // The only claim is for the fourth day; the tap after the end of the third draw sent nothing.
  EXPECT_THAT(joined, ElementsAre(4));
}

TEST_F(SkyWealth, KeysIngotsAndRoomAreNeeded) {
  openAt(0);
  // Entries count from 0, so this is the third day. The reference changes wealth itself, and
  // tell(wealth) then shows it.
  activities::ActivityDetail::Entry& today = *wealth.mutable_infos(2);
  struct Case {
    int value, joins;
    const char *left, *toCome;
    bool can;
  };
  // Each 300 gives a key, up to eight a day, less the joins: 90000 with 5 joins leaves 3. What can
  // still come is eight less the joins and the keys at hand: 8 - 0 - 1 = 7 in the second case.
  for (const Case& one : {Case{299, 0, "0", "8枚", false},
                          {300, 0, "1", "7枚", true},
                          {90'000, 5, "3", "0枚", true},
                          {300, 8, "0", "0枚", false}}) {
    SCOPED_TRACE(one.value);
    today.set_value(one.value);
    today.set_nawardedtime(one.joins);
    tell(wealth);
    EXPECT_EQ(told(keys), std::string("剩余财富钥匙：") + one.left);
    EXPECT_EQ(told(hint), std::string("今日还可获得") + one.toCome + "财富钥匙");
    EXPECT_EQ(page(screen).find(join)->touchable(), one.can);
  }

  const int used = PackageInfo.getBagUsedGridNum();
  equipment::Grids bag;
  bag.set_bagtype(static_cast<int>(PackageType::Bag));
  bag.set_total(200);
  today.set_value(90'000);
  // The third number is the sum of claims so far. With one free cell a join is refused after 0 or
  // 4 joins, but sent after 1; after 4 joins two cells are enough.
  for (const auto& [joins, free, sent] : {std::tuple(0, 1, 0), {1, 1, 1}, {4, 1, 1}, {4, 2, 2}}) {
    today.set_nawardedtime(joins);
    tell(wealth);
    bag.set_open(used + free);
    tell(bag);
    press(screen, join);
    pass(0.5f);
    EXPECT_EQ(joined.size(), sent) << joins << " " << free;
  }
  EXPECT_TRUE(reads("背包空间不足，请清理背包"));
  // Keys and room are still sufficient here, so the ingots alone hold the join back.
  hero().dwZhuGold = 19;
  press(screen, join);
  EXPECT_TRUE(reads("元宝不足，请前往充值。"));
  EXPECT_EQ(joined.size(), 2);
}

TEST_F(Lotteries, SkyWealthCountsEachJoinAndHasWinnersFromElevenOn) {
  ask(ActivityMenu::SkyMoney);
  EXPECT_TRUE(reads("当前全服参与次数480次"));
  press("ActivitySkyMoney", "join");
  pass(0.5f);
  EXPECT_TRUE(reads("当前全服参与次数481次"));
  EXPECT_TRUE(ActivityInfo->hasDot(3301));
  EXPECT_TRUE(reads("玩家1：尚未产生"));
  // This is 23:00 for the operator: the winners are drawn and nothing is left to point at with a
  // dot.
  useTestClock(1'800'000'000 + 7 * 3600);
  pass(2);
  EXPECT_TRUE(reads("玩家1：") && !reads("尚未产生"));
  EXPECT_FALSE(ActivityInfo->hasDot(3301));
}

TEST_F(SkyWealth, TheServiceNamesTheWinners) {
  struct Case {
    const char *answer, *joins, *first;
  };
  // An answer that is no list, or is cut short, counts as no joins and no winners. In a good one,
  // key -1 holds the number of joins, key 1 the first winner, and key 9 belongs to nobody shown.
  for (const Case& one : {Case{"0", "当前全服参与次数0次", "玩家1：尚未产生"},
                          {"[{\"key", "当前全服参与次数0次", "玩家1：尚未产生"},
                          {R"([{"key":1,"value":"沐晚晴"},{"key":-1,"value":"37"},{"key":9,"value":"x"}])",
                           "当前全服参与次数37次", "玩家1：沐晚晴"}}) {
    say("GetInfo/AllMoneyRet.php", one.answer);
    openAt(0);
    EXPECT_TRUE(reads(one.joins));
    EXPECT_TRUE(reads(one.first));
    EXPECT_TRUE(reads("玩家2：尚未产生"));
  }
}

}  // namespace
