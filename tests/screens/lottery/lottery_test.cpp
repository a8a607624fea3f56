/*
 * Checks three activity pages: the treasure lottery, the jade shop and the daily draw of
 * SkyWealth. Two sources feed them, web answers set by say() and messages sent with tell() or by
 * handlers on practice; ask() opens a page and gives it time for its first answers. A web answer
 * must therefore be set before ask() or before the tap that fetches it. Times are set relative to
 * the server's clock, and some tests move that clock to reach a boundary.
 */
#include "activity_pages.h"
#include "base/roles.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "engine/http.h"
#include "proto/activities.pb.h"
#include "proto/equipment.pb.h"
#include "proto/lottery.pb.h"
#include "state/items.h"
#include "state/lottery.h"

namespace {

using testing::ElementsAre;

class Lotteries : public ActivityPages {
 protected:
  void ask(ActivityMenu menu) {
    send_msg_28_17(menu);
    pass(0.4f);
  }
  void press(const char* screen, int tag) {
    page(screen).find(tag)->tap();
    pass(0.1f);
  }
  static void say(const char* path, std::string text) {
    answerLocally(path, [text = std::move(text)](const HttpRequest&) { return text; });
  }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
};

constexpr char lotteryPage[] = "Activity_AllLottery", betDialog[] = "Activity_AllLotteryTipBox";

// The first treasure: 60 bets a round, 20 rounds; a bet is 10 ingots and a chip.
class Treasures : public Lotteries {
 protected:
  static constexpr int wanted = 60, rounds = 20, betButton = 2, present = 6, missing = 7, cover = 21, coverText = 22;

  static void setBets(int bets) {
    const std::string counts = "[{\"key\":1,\"value\":" + std::to_string(bets) + "}]";
    say("GetInfo/TreasureOne.php", counts);
    say("GetInfo/TreasureGoods.php", counts);
  }
  // drawn is the number of rounds already over, opensIn the distance of the next one from now in
  // seconds. The winner's name contains markup, which the page must show as plain text.
  static lottery::LotteryStatus status(int drawn, std::int64_t opensIn) {
    lottery::LotteryStatus status;
    status.set_ntotaltimes(20);
    status.set_nnowtimes(8);
    status.set_njf(50);
    auto& round = *status.add_info();
    round.set_nindex(1);
    round.set_ntimes(drawn);
    round.set_dwtime(server.time() + opensIn);
    round.set_name(utf2asc("</F1,99,0-0-0-255,noneF/>侠客"));
    return status;
  }
  void pressBet() {
    row(lotteryPage, 0)->find(betButton)->tap();
    pass(0.5f);
  }
};

TEST_F(Treasures, EachStateOfARoundShows) {
  struct Case {
    const char* name;
    int bets, drawn, opensIn;
    const char *present, *missing, *cover;
  };
  // Bets above 60 are cut to 60, so 61 shows 60 present and 0 missing and covers the card with a
  // wait of five minutes. 75 minutes read as 74 and 59 seconds, and below a minute only the
  // seconds are shown. With 20 of 20 rounds over, the count returns to 0.
  for (const Case& one : {Case{"open", 58, 3, 0, "58", "2", ""},
                          {"more bets than wanted, and no winner yet", 61, 3, 0, "60", "0", "距离下一轮夺宝\n4分59秒"},
                          {"next round", 58, 3, 75 * 60, "58", "2", "距离下一轮夺宝\n74分59秒"},
                          {"next round soon", 58, 3, 59, "58", "2", "距离下一轮夺宝\n58秒"},
                          {"sold out", 58, rounds, 0, "0", "60", "货物已抢空"}}) {
    SCOPED_TRACE(one.name);
    setBets(one.bets);
    ask(ActivityMenu::AllLottery);
    tell(status(one.drawn, one.opensIn));
    const NodeRef card = row(lotteryPage, 0);
    EXPECT_EQ(words(card, present), one.present);
    EXPECT_EQ(words(card, missing), one.missing);
    EXPECT_EQ(card->find(cover)->visible(), *one.cover != 0);
    EXPECT_THAT(words(card, coverText), testing::HasSubstr(one.cover));
    findScreen(lotteryPage)->close();
  }
}

TEST_F(Treasures, ThePlayersLastBetEndsTheRound) {
  setBets(wanted - 2);
  ask(ActivityMenu::AllLottery);
  tell(status(3, 0));
  lottery::BetTaken taken;
  taken.set_nindex(1);
  // 58 bets and one make 59, so the card stays open; the second makes 60. The client then counts
  // the round as over by itself, from 3 to 4, and the next status brings the winner.
  taken.set_ncount(1);
  tell(taken);
  EXPECT_FALSE(row(lotteryPage, 0)->find(cover)->visible());
  tell(taken);
  EXPECT_THAT(words(row(lotteryPage, 0), coverText), testing::StartsWith("中奖讯息读取中，\n数据延迟请尝试关闭面板重新打开"));
  EXPECT_EQ(treasureLottery->rounds[1].nTimes, 4);
  tell(status(4, 200));
  EXPECT_THAT(words(row(lotteryPage, 0), coverText), testing::HasSubstr("上一轮中奖玩家：\n＜/F1,99,0-0-0-255,noneF/＞侠客\n"));
}

TEST_F(Treasures, OnlyARoundThatNeedsBetsTakesThem) {
  ask(ActivityMenu::AllLottery);
  tell(status(3, 0));
  for (const char* nothing : {"", "0", "nil", "[]", "[{\"key\":2,\"value\":1}]"}) {
    // Forgets the known bets, so that only the answer counts. None of these gives a number for
    // treasure 1, and without one no dialog opens.
    treasureLottery->bets.clear();
    say("GetInfo/TreasureGoods.php", nothing);
    pressBet();
    EXPECT_FALSE(isOpen(betDialog)) << nothing;
  }
  setBets(wanted);
  pressBet();
  EXPECT_FALSE(isOpen(betDialog));
  EXPECT_TRUE(reads("本轮夺宝结束"));
  tell(status(4, 0));
  // The dialog allows as many bets as are missing, but at most 5: 59 leave 1, 57 leave 3, 50 leave
  // 10 and are limited to 5. Seven taps on plus go beyond each limit.
  for (const auto& [bets, most] : {std::pair(wanted - 1, 1), {wanted - 3, 3}, {wanted - 10, 5}}) {
    setBets(bets);
    treasureLottery->rounds.clear();
    pressBet();
    constexpr int plus = 12, number = 5;
    for (int times = 0; times < 7; ++times) press(betDialog, plus);
    EXPECT_EQ(text(number), std::to_string(most));
    findScreen(betDialog)->close();
  }
}

TEST_F(Treasures, ARefusedBetCanBeTriedAgainAndATakenOneIsSentOnce) {
  std::vector<int> sent;
  // Treasure and count share one number: 12 is two bets on treasure 1. They cost 2 chips and 20
  // ingots, so 1 chip or 19 ingots must be refused with the dialog still open.
  practice->on<lottery::Bet>([&](const lottery::Bet& bet) { sent.push_back(bet.index() * 10 + bet.count()); });
  setBets(0);
  ask(ActivityMenu::AllLottery);
  tell(status(0, 0));
  pressBet();
  constexpr int plus = 12, bet = 3;
  press(betDialog, plus);
  treasureLottery->chips = 1;
  hero().dwZhuGold = 0;
  press(betDialog, bet);
  EXPECT_TRUE(reads("筹码不足"));
  treasureLottery->chips = 2;
  hero().dwZhuGold = 19;
  press(betDialog, bet);
  EXPECT_TRUE(reads("元宝不足"));
  hero().dwZhuGold = 20;
  press(betDialog, bet);
  tap(bet);
  pass(0.3f);
  EXPECT_THAT(sent, ElementsAre(12));
  pass(0.3f);
  EXPECT_FALSE(isOpen(betDialog));
}

TEST_F(Treasures, TheDotStaysUntilEveryLotteryWasLookedAt) {
  constexpr ActivityMenu menu = ActivityMenu::AllLottery;
  EXPECT_TRUE(ActivityInfo->hasDot(menu));
  // The dot goes when both lotteries have been opened; the first one comes with the page, and a
  // look at the shop is not enough.
  ask(menu);
  EXPECT_TRUE(ActivityInfo->hasDot(menu));
  tap("积分商城");
  EXPECT_TRUE(ActivityInfo->hasDot(menu));
  tap("五元夺宝");
  EXPECT_FALSE(ActivityInfo->hasDot(menu));
  EXPECT_TRUE(reads("破")) << "the treasures of the second lottery";
}

TEST_F(Treasures, PointsBuyWhatTheyCover) {
  ask(ActivityMenu::AllLottery);
  tap("积分商城");
  pass(0.1f);
  constexpr int button = 2;
  tell(status(0, 0));  // 50 points
  for (const auto& [goods, able] : {std::pair(0, true), {1, true}, {2, false}})
    EXPECT_EQ(row(lotteryPage, goods)->find(button)->touchable(), able) << goods;
  // Raises the points from 50 to 320. Each purchase here costs 20, once from the shop's list and
  // once from the panel beside the treasures, so 300 and then 280 remain.
  send_msg_2_163();
  pass(0.2f);
  ASSERT_EQ(treasureLottery->points, 320);
  row(lotteryPage, 0)->find(button)->tap();
  pass(0.2f);
  EXPECT_TRUE(reads("当前积分：300"));

  tap("一元夺宝");
  constexpr int panel = 30, goodsBeside = 31, toggle = 9;
  press(lotteryPage, toggle);
  row(lotteryPage, 0, goodsBeside)->find(button)->tap();
  pass(0.2f);
  EXPECT_TRUE(reads("当前积分：280"));
  press(lotteryPage, toggle);
  EXPECT_FALSE(shows(panel));
}

TEST_F(Treasures, TheLogTellsBetsAndWinsTheLatestFirst) {
  // Wins come from the web and bets as messages; the log merges them by time and leaves out
  // records without one. The times are a minute apart, from 16:00 to 16:02. Three bets cost 3
  // chips for treasure 1 and 15 for treasure 10.
  say("GetInfo/TreasureRolename.php", R"([{"key": 1, "goods": 2, "addtime": 1800000060, "value": "云中鹤"}, {"key": 2}])");
  practice->on<lottery::QueryBets>([](const lottery::QueryBets&) {
    lottery::Bets bets;
    bets.add_records()->set_nindex(1);  // has no time
    for (const auto& [time, treasure] : {std::pair(1'800'000'000, 1), {1'800'000'120, 10}}) {
      auto& bet = *bets.add_records();
      bet.set_dwtime(time);
      bet.set_nindex(treasure);
      bet.set_ntimes(3);
    }
    practice->reply(bets);
  });
  ask(ActivityMenu::AllLottery);
  tap("个人夺宝记录");
  pass(0.2f);
  const Node* const log = withWords("[投注]", stage());
  ASSERT_TRUE(log);
  const std::string told = static_cast<const Label*>(log)->text();
  const std::string name = hero().fullname;
  EXPECT_EQ(told, "[投注] " + name + "在01月15日16时02分消耗15筹码 投注了龙鳞铠碎片*20\n"
                  "[中奖] 云中鹤在01月15日16时01分抽到了龙纹宝箱*3\n"
                  "[投注] " + name + "在01月15日16时00分消耗3筹码 投注了精炼石*50\n");
}

TEST_F(Lotteries, JadeIsExchangedAfterAQuestionThatCanBeSilenced) {
  ask(ActivityMenu::JetShop);
  constexpr char shop[] = "Activity_JetShop";
  constexpr int button = 2, limit = 7;
  EXPECT_EQ(words(row(shop, 0), limit), "每日限购:5");
  EXPECT_EQ(words(row(shop, 1), limit), "活动期限购:3");
  EXPECT_FALSE(row(shop, 2)->find(limit)->visible());
  row(shop, 1)->find(button)->tap();
  EXPECT_TRUE(reads("是否消耗黑玉*50、强化石*20兑换龙纹宝箱*1、升星石*5?"));
  tap("本次登录不再提示");
  tap("确 定");
  pass(0.2f);
  EXPECT_EQ(words(row(shop, 1), limit), "活动期限购:2");
  row(shop, 0)->find(button)->tap();
  pass(0.2f);
  EXPECT_EQ(words(row(shop, 0), limit), "每日限购:4");
}

TEST_F(Lotteries, TheLastDayOfTheJadeShopIsAnnouncedOnce) {
  constexpr char warning[] = "黑玉即将清空，请注意及时兑换!";
  activities::ActivityDetail detail;
  detail.set_subid(2901);
  detail.set_duretime(7);
  practice->on<activities::ActivityDetailRequest>([&](const auto&) { practice->reply(detail); });
  const auto opensWarned = [&](int secondsLeft) {
    // Sets the start so that start plus 7 days is secondsLeft from now. The handler refers to
    // detail and thus answers with the new value. Exactly 86,400 seconds still count as the last
    // day, and a minute past the end warns as well.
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

// The client's clock shows 08:00 in UTC on the third day, which is 16:00 where the operator is.
class SkyWealth : public Lotteries {
 protected:
  static constexpr char screen[] = "ActivitySkyMoney";
  static constexpr int join = 2, drawTime = 5, keys = 6, hint = 7, firstStatus = 40;

  SkyWealth() {
    practice->on<activities::ActivityClaim>([this](const activities::ActivityClaim& claim) { joined.push_back(claim.subid()); });
  }
  void openAt(int hoursLater) {
    findScreen(screen)->close();
    server.set(1'800'000'000 + hoursLater * 3600);
    ask(ActivityMenu::SkyMoney);
  }
  static std::string told(int label) { return words(page(screen), label); }
  std::vector<int> joined;
};

TEST_F(SkyWealth, EachDayHasADrawUntilElevenOfTheOperatorsEvening) {
  struct Case {
    int hoursLater;
    const char *draw, *keys, *third, *fourth;
  };
  const char *ended = "已结束", *runs = "正在进行", *comes = "尚未开始";
  // The draw is at 23:00. From 16:00 that leaves 6 hours 59 minutes; 7 hours later is the end
  // itself and already over; 8 hours later is midnight, where the fourth day runs with 22 hours 59
  // minutes. 72 hours more lie beyond the last draw.
  for (const Case& one : {Case{0, "6时59分", "剩余财富钥匙：3", runs, comes},
                          {7, "本届已结束", "剩余财富钥匙：3", ended, comes},
                          {8, "22时59分", "剩余财富钥匙：3", ended, runs},
                          {8 + 72, "活动已全部结束", " ", ended, ended}}) {
    SCOPED_TRACE(one.hoursLater);
    openAt(one.hoursLater);
    EXPECT_THAT(told(drawTime), testing::StartsWith(one.draw));
    EXPECT_EQ(told(keys), one.keys);
    EXPECT_EQ(told(firstStatus + 3), one.third);
    EXPECT_EQ(told(firstStatus + 4), one.fourth);
  }
}

TEST_F(SkyWealth, AnOpenPageGoesOnToTheNextDay) {
  openAt(7);
  press(screen, join);
  EXPECT_TRUE(reads("本次活动已结束"));
  // Only the clock moves on, to midnight; the open page must notice within the next 1.5 seconds
  // and claim day 4 rather than 3.
  server.set(1'800'000'000 + 8 * 3600);
  pass(1.5f);
  EXPECT_EQ(told(firstStatus + 4), "正在进行");
  press(screen, join);
  EXPECT_THAT(joined, ElementsAre(4));
}

TEST_F(SkyWealth, KeysIngotsAndRoomAreNeeded) {
  openAt(0);
  activities::ActivityDetail detail;
  detail.set_subid(3301);
  detail.set_duretime(7);
  // Midnight at the start of the first day, which makes infos(2) the entry for today.
  detail.set_begintime(1'800'000'000 - (2 * 24 + 16) * 3600);
  for (int day = 0; day < 3; ++day) detail.add_infos();
  struct Case {
    int value, joins;
    const char *left, *toCome;
    bool can;
  };
  // 299 gives no key, 300 the first of 8. 90,000 gives them all, so 5 joins leave 3. With 8 joins
  // and only 300, both numbers stop at 0 instead of becoming -7 and 7.
  for (const Case& one : {Case{299, 0, "0", "8枚", false},
                          {300, 0, "1", "7枚", true},
                          {90'000, 5, "3", "0枚", true},
                          {300, 8, "0", "0枚", false}}) {
    SCOPED_TRACE(one.value);
    detail.mutable_infos(2)->set_value(one.value);
    detail.mutable_infos(2)->set_nawardedtime(one.joins);
    tell(detail);
    EXPECT_EQ(told(keys), std::string("剩余财富钥匙：") + one.left);
    EXPECT_EQ(told(hint), std::string("今日还可获得") + one.toCome + "财富钥匙");
    EXPECT_EQ(page(screen).find(join)->touchable(), one.can);
  }

  const int used = PackageInfo.getBagUsedGridNum();
  equipment::Grids bag;
  bag.set_bagtype(static_cast<int>(PackageType::Bag));
  bag.set_total(200);
  detail.mutable_infos(2)->set_value(90'000);
  // sent is the running total. With 0 or 4 joins so far one free space is too little, with 1 it is
  // enough; with 4 joins and two spaces the claim goes out.
  for (const auto& [joins, free, sent] : {std::tuple(0, 1, 0), {1, 1, 1}, {4, 1, 1}, {4, 2, 2}}) {
    detail.mutable_infos(2)->set_nawardedtime(joins);
    tell(detail);
    bag.set_open(used + free);
    tell(bag);
    press(screen, join);
    EXPECT_EQ(joined.size(), sent) << joins << " " << free;
  }
  EXPECT_TRUE(reads("背包空间不足，请清理背包"));
  hero().dwZhuGold = 19;
  pass(5);  // the last ones have gone without an answer
  press(screen, join);
  EXPECT_TRUE(reads("元宝不足，请前往充值。"));
  EXPECT_EQ(joined.size(), 2);
}

TEST_F(SkyWealth, TheServiceNamesTheWinners) {
  struct Case {
    const char *answer, *joins, *first;
  };
  // A bare 0 and a broken list count as no answer. In a good one, key 1 names the first winner and
  // key -1 holds the number of joins; key 9 must not disturb the rest.
  for (const Case& one : {Case{"0", "当前全服参与次数0次", "玩家1：尚未产生"},
                          {"[{\"key", "当前全服参与次数0次", "玩家1：尚未产生"},
                          {R"([{"key":1,"value":"沐晚晴"},{"key":-1,"value":"37"},{"key":9,"value":"x"}])", "当前全服参与次数37次",
                           "玩家1：沐晚晴"}}) {
    say("GetInfo/AllMoneyRet.php", one.answer);
    openAt(0);
    EXPECT_TRUE(reads(one.joins));
    EXPECT_TRUE(reads(one.first));
    EXPECT_TRUE(reads("玩家2：尚未产生"));
  }
}

}  // namespace
