/*
 * Plays the treasure lotteries: rounds that fill with bets, the wait for the next round, the bet
 * dialog, the points shop, the log and the tabs. Bet counts come from a web service and rounds
 * from LotteryStatus messages, while each BetTaken is added on the client, which can so end a
 * round before the server tells who won. Tests set the service first, then open the page, then
 * tell a status, because opening asks for both. Most checks read the first offer, treasure 1.
 */
#include "state/treasure_lottery.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "lotteries.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/activities.pb.h"
#include "proto/equipment.pb.h"
#include "proto/lottery.pb.h"
#include "screens/luck/treasure_lottery.h"

namespace {

using testing::ElementsAre;

constexpr char lotteryPage[] = "Activity_AllLottery", betDialog[] = "Activity_AllLotteryTipBox";

// The first treasure has 60 bets in a round, and 20 rounds. A bet costs 10 ingots and a chip.
class Treasures : public Lotteries {
 protected:
  static constexpr int wanted = 60, rounds = 20;
  static constexpr Tag betButton = "bet", present = "present", missing = "missing", cover = "cover", coverText = "next round";

  // Both paths get the count for treasure 1, so the page and the bet button, which asks
  // TreasureGoods again, agree. Other treasures have no count here.
  static void setBets(int bets) {
    const std::string counts = "[{\"key\":1,\"value\":" + std::to_string(bets) + "}]";
    say("GetInfo/TreasureOne.php", counts);
    say("GetInfo/TreasureGoods.php", counts);
  }
  // Tells of treasure 1 alone: how many of its rounds are drawn, and in how many seconds the next
  // one opens. With 0 the time is left out, which means that no wait is known.
  static lottery::LotteryStatus status(int drawn, std::int64_t opensIn) {
    lottery::LotteryStatus status;
    status.set_ntotaltimes(20);
    status.set_nnowtimes(8);
    status.set_njf(50);
    auto& round = *status.add_info();
    round.set_nindex(1);
    round.set_ntimes(drawn);
    if (opensIn) round.set_dwtime(server.time() + opensIn);
    // The name holds a mark on purpose: it has to appear as plain characters on the cover.
    round.set_name(utf2asc("</F1,99,0-0-0-255,noneF/>侠客"));
    return status;
  }
  void pressBet() {
    row(lotteryPage, 0, "offers")->find(betButton)->tap();
    pass(0.5f);
  }
};

TEST_F(Treasures, EachStateOfARoundShows) {
  struct Case {
    const char* name;
    int bets, drawn, opensIn;
    const char *present, *missing, *cover;
  };
  // The label for present bets stops at 60 even with 61 told, and a full round without an opening
  // time is given a wait of five minutes. Times show one second less, as one goes by: 75 minutes
  // read 74 minutes 59. After all 20 rounds the count of 58 no longer matters and 0 is shown.
  for (const Case& one : {Case{"open", 58, 3, 0, "58", "2", ""},
                          {"more bets than wanted, and no winner yet", 61, 3, 0, "60", "0", "距离下一轮夺宝\n4分59秒"},
                          {"next round", 58, 3, 75 * 60, "58", "2", "距离下一轮夺宝\n74分59秒"},
                          {"next round soon", 58, 3, 59, "58", "2", "距离下一轮夺宝\n58秒"},
                          {"sold out", 58, rounds, 0, "0", "60", "货物已抢空"}}) {
    SCOPED_TRACE(one.name);
    // The count must be set before the page opens, and the page is closed after each case, so that
    // the next one begins with fresh counts.
    setBets(one.bets);
    ask(ActivityMenu::AllLottery);
    tell(status(one.drawn, one.opensIn));
    const NodeRef card = row(lotteryPage, 0, "offers");
    EXPECT_EQ(words(card, present), one.present);
    EXPECT_EQ(words(card, missing), one.missing);
    EXPECT_EQ(card->find(cover)->visible(), *one.cover != 0);
    EXPECT_THAT(words(card, coverText), testing::HasSubstr(one.cover));
    findScreen(lotteryPage)->close();
  }
}

TEST_F(Treasures, EachTabBeginsAtItsFirstTreasure) {
  ask(ActivityMenu::AllLottery);
  // At the end of the list the first row no longer exists, which proves that the tab below scrolls
  // back and doesn't just keep its place.
  page(lotteryPage).find<List>("offers")->toEnd();
  pass(0.1f);
  ASSERT_FALSE(row(lotteryPage, 0, "offers"));
  tap("五元夺宝");
  pass(0.1f);
  EXPECT_TRUE(row(lotteryPage, 0, "offers"));
}

TEST_F(Treasures, ThePlayersLastBetEndsTheRound) {
  setBets(wanted - 2);
  ask(ActivityMenu::AllLottery);
  tell(status(3, 0));
  lottery::BetTaken taken;
  taken.set_nindex(1);
  taken.set_ncount(1);
  tell(taken);
  EXPECT_FALSE(row(lotteryPage, 0, "offers")->find(cover)->visible());
  // The first bet makes 59 and leaves the round open; this one makes 60. The client closes the
  // round and raises its number from 3 to 4 by itself, but can't name the winner until the next
  // status.
  tell(taken);
  EXPECT_THAT(words(row(lotteryPage, 0, "offers"), coverText),
              testing::StartsWith("中奖讯息读取中，\n数据延迟请尝试关闭面板重新打开"));
  EXPECT_EQ(treasureLottery->rounds[1].nTimes, 4);
  tell(status(4, 200));
  EXPECT_THAT(words(row(lotteryPage, 0, "offers"), coverText),
              testing::HasSubstr("上一轮中奖玩家：\n＜/F1,99,0-0-0-255,noneF/＞侠客\n"));
  // Before the first draw there is no winner, yet the cover must keep the line for one.
  lottery::LotteryStatus beforeTheFirst = status(0, 200);
  beforeTheFirst.mutable_info(0)->clear_name();
  tell(beforeTheFirst);
  EXPECT_THAT(words(row(lotteryPage, 0, "offers"), coverText), testing::StartsWith("上一轮中奖玩家："));
}

TEST_F(Treasures, ARoundThatOpensHasNoBetsYetAndOthersGoOn) {
  setBets(wanted);
  ask(ActivityMenu::AllLottery);
  tell(status(4, 2));
  EXPECT_TRUE(row(lotteryPage, 0, "offers")->find(cover)->visible());
  pass(3);
  EXPECT_FALSE(row(lotteryPage, 0, "offers")->find(cover)->visible());
  // The service would still say 60, so the 0 comes from the client, which empties the round when
  // its time is reached.
  EXPECT_EQ(words(row(lotteryPage, 0, "offers"), present), "0");
  lottery::BetTaken other;
  other.set_nindex(2);
  other.set_ncount(1);
  // A bet on treasure 2 must not touch the round of treasure 1.
  tell(other);
  EXPECT_FALSE(row(lotteryPage, 0, "offers")->find(cover)->visible());
}

TEST_F(Treasures, ABetTakesChipsAndBringsPointsAtOnce) {
  ask(ActivityMenu::AllLottery);
  EXPECT_TRUE(reads("我的参与筹码：60"));
  send_msg_2_161(1, 1);
  pass(0.2f);
  EXPECT_TRUE(reads("我的参与筹码：59"));
  EXPECT_TRUE(reads("当前积分：330"));
}

TEST_F(Treasures, WhoHasAllBetsOfARoundWinsIt) {
  ask(ActivityMenu::AllLottery);
  reward(*player, {{GRT_YB, 10 * wanted}});
  // This ends the current round. As others have bets in it too, its winner can be anyone, and the
  // test only asks that there is one.
  send_msg_2_161(1, 2);  // other players have bet before, and lack two bets
  pass(5);
  ASSERT_FALSE(treasureLottery->rounds[1].winner.empty());
  // In the new round he takes all 60 bets, so nobody else can be drawn.
  send_msg_2_161(1, wanted);
  pass(5);
  EXPECT_EQ(treasureLottery->rounds[1].winner, PlayerPool.getHero()->fullname);
  tap("个人夺宝记录");
  pass(0.2f);
  EXPECT_TRUE(reads("抽到了精炼石*50"));
}

TEST_F(Treasures, OthersBetUntilARoundIsComplete) {
  ask(ActivityMenu::AllLottery);
  const int drawn = treasureLottery->rounds[1].nTimes;
  // Single frames of one second let the other players bet. The two missing bets come within 125
  // seconds, and exactly one round ends in that time.
  for (int seconds = 0; seconds < 125; ++seconds) passFrame(1);  // two bets are missing
  EXPECT_EQ(treasureLottery->rounds[1].nTimes, drawn + 1);
}

TEST_F(Treasures, TheSecondLotteryHasItsOwnTreasuresAlsoWhenItRunsAlone) {
  activities::ActivityList list;
  list.set_menu(static_cast<int>(ActivityMenu::AllLottery));
  for (const int mainId : {3001, 3002}) {
    auto& activity = *list.add_rows();
    activity.set_subid(mainId);
    // The first lottery is listed but closed, so the page has only the second one to show.
    activity.set_isopen(mainId == 3002);
  }
  player->on<activities::ActivityListRequest>([&](const auto&) { player->reply(list); });
  ask(ActivityMenu::AllLottery);
  ASSERT_TRUE(isOpen(lotteryPage));
  // Looks for the first treasure of type 1, the kind that belongs to the second lottery. The loop
  // relies on the table having such a row.
  int first = 1;
  while (mydb_wontreasure_tbl[first]["类型"] != 1) ++first;
  EXPECT_EQ(words(row(lotteryPage, 0, "offers"), "price"), mydb_wontreasure_tbl[first]["元宝"].text());
}

TEST_F(Treasures, OnlyARoundThatNeedsBetsTakesThem) {
  ask(ActivityMenu::AllLottery);
  tell(status(3, 0));
  for (const char* nothing : {"", "0", "nil", "[]", "[{\"key\":2,\"value\":1}]"}) {
    // Without this the client could fall back on a count it got earlier and open the dialog. None
    // of these answers has a count for treasure 1.
    treasureLottery->bets.clear();
    say("GetInfo/TreasureGoods.php", nothing);
    pressBet();
    EXPECT_FALSE(isOpen(betDialog)) << nothing;
  }
  setBets(wanted);
  pressBet();
  EXPECT_FALSE(isOpen(betDialog));
  EXPECT_TRUE(reads("本轮夺宝结束"));
  // The full count above has ended the round, so a status without a wait is needed before bets are
  // taken again.
  tell(status(4, 0));
  // The most he can bet is what the round lacks, but no more than five: 59 bets leave 1, 57 leave
  // 3, and 50 would leave 10 but give 5. Seven taps on plus go beyond each of these.
  for (const auto& [bets, most] : {std::pair(wanted - 1, 1), {wanted - 3, 3}, {wanted - 10, 5}}) {
    setBets(bets);
    // Bets are taken even when the client knows nothing of the rounds.
    treasureLottery->rounds.clear();
    pressBet();
    constexpr Tag number = "number", plus = "plus";
    for (int times = 0; times < 7; ++times) tap(*findScreen(betDialog)->root()->find(Tag(plus)));
    EXPECT_EQ(text(number), std::to_string(most));
    findScreen(betDialog)->close();
  }

  setBets(wanted - 3);
  pressBet();
  for (const int left : {2, 1, 0}) {  // the answers to the player's own bets are late
    ASSERT_TRUE(isOpen(betDialog));
    // Plus takes the number to its limit, so each bet taken by the server must lower it: from 3 to
    // 2, then to 1. When the last one is gone the dialog closes.
    for (int times = 0; times < 7; ++times) tap(*findScreen(betDialog)->root()->find(Tag("plus")));
    lottery::BetTaken taken;
    taken.set_nindex(1);
    taken.set_ncount(1);
    tell(taken);
    EXPECT_EQ(isOpen(betDialog), left > 0);
    if (left) {
      EXPECT_EQ(text("number"), std::to_string(left));
    }
  }
}

TEST_F(Treasures, ALateAnswerOffersNoOtherTreasureThanTheLastOne) {
  std::vector<int> sent;
  player->on<lottery::Bet>([&](const lottery::Bet& bet) { sent.push_back(bet.index()); });
  ask(ActivityMenu::AllLottery);
  tell(status(0, 0));
  answerLocally("GetInfo/TreasureGoods.php", [&](const HttpRequest& request) {
    const bool first = request.body == "goods=1";
    // The second treasure is asked for while the first request is being answered. The inner
    // request comes through this same function, and the check for the first keeps it from tapping
    // again without end.
    if (first) row(lotteryPage, 1, "offers")->find(betButton)->tap();  // the player taps again while he waits for the answer
    return std::string(first ? "[{\"key\":1,\"value\":0}]" : "[{\"key\":2,\"value\":0}]");
  });
  pressBet();
  pass(0.5f);
  ASSERT_TRUE(isOpen(betDialog));
  press(betDialog, betButton);
  // The dialog belongs to treasure 2, the last one tapped, although the answer for treasure 1 was
  // also delivered.
  EXPECT_THAT(sent, ElementsAre(2));
}

TEST_F(Treasures, ARefusedBetCanBeTriedAgainAndATakenOneIsSentOnce) {
  std::vector<int> sent;
  // Treasure and count go into one number: 12 is treasure 1 with two bets.
  player->on<lottery::Bet>([&](const lottery::Bet& bet) { sent.push_back(bet.index() * 10 + bet.count()); });
  setBets(0);
  ask(ActivityMenu::AllLottery);
  tell(status(0, 0));
  pressBet();
  constexpr Tag bet = "bet", plus = "plus";
  tap(*findScreen(betDialog)->root()->find(Tag(plus)));
  // Chips are looked at before ingots: he lacks both, and reads only of the chips. A refusal
  // leaves the dialog open with its two bets.
  treasureLottery->chips = 1;
  hero().dwZhuGold = 0;
  press(betDialog, bet);
  EXPECT_TRUE(reads("筹码不足"));
  treasureLottery->chips = 2;
  // Two bets cost 20 ingots, so 19 are one too few.
  hero().dwZhuGold = 19;
  press(betDialog, bet);
  EXPECT_TRUE(reads("元宝不足"));
  hero().dwZhuGold = 20;
  press(betDialog, bet);
  // The second tap comes before the dialog has closed and must not send the bet again. The handler
  // never answers, so the closing doesn't depend on an answer.
  tap(bet);
  pass(0.3f);
  EXPECT_THAT(sent, ElementsAre(12));
  pass(0.3f);
  EXPECT_FALSE(isOpen(betDialog));
}

TEST_F(Treasures, TheDotStaysUntilEveryLotteryWasLookedAt) {
  constexpr ActivityMenu menu = ActivityMenu::AllLottery;
  EXPECT_TRUE(ActivityInfo->hasDot(menu));
  ask(menu);
  EXPECT_TRUE(ActivityInfo->hasDot(menu));
  // The points shop is a tab but no lottery, so a look at it doesn't count. Only the second
  // lottery's tab takes the dot away.
  tap("积分商城");
  EXPECT_TRUE(ActivityInfo->hasDot(menu));
  tap("五元夺宝");
  EXPECT_FALSE(ActivityInfo->hasDot(menu));
  ActivityInfo->running[3003].isopen = true;
  EXPECT_FALSE(ActivityInfo->hasDot(menu)) << "the next edition has no tab yet";
  EXPECT_TRUE(reads("破")) << "the treasures of the second lottery";
}

TEST_F(Treasures, PointsBuyWhatTheyCover) {
  ask(ActivityMenu::AllLottery);
  tap("积分商城");
  pass(0.1f);
  constexpr Tag button = "exchange";
  // This status lowers the points on the client alone; the practice world still has 320, which the
  // request below brings back.
  tell(status(0, 0));  // the player has 50 points
  for (const auto& [goods, able] : {std::pair(0, true), {1, true}, {2, false}})
    EXPECT_EQ(row(lotteryPage, goods, "offers")->find(button)->touchable(), able) << goods;
  send_msg_2_163();
  pass(0.2f);
  ASSERT_EQ(treasureLottery->points, 320);
  row(lotteryPage, 0, "offers")->find(button)->tap();
  pass(0.2f);
  // The first goods cost 20 points: 320 becomes 300.
  EXPECT_TRUE(reads("当前积分：300"));
}

TEST_F(Treasures, TheLogTellsBetsAndWinsTheLatestFirst) {
  // The second entry has neither time nor name and must not appear in the log.
  say("GetInfo/TreasureRolename.php", R"([{"key": 1, "goods": 2, "addtime": 1800000060, "value": "云中鹤"}, {"key": 2}])");
  player->on<lottery::QueryBets>([](const lottery::QueryBets&) {
    lottery::Bets bets;
    bets.add_records()->set_nindex(1);  // a bet without a time
    // The bets lie a minute before and a minute after the win, so the two sources have to be
    // merged by time and not just joined. Three bets on treasure 1 cost 3 chips, on treasure 10
    // they cost 15, five for each.
    for (const auto& [time, treasure] : {std::pair(1'800'000'000, 1), {1'800'000'120, 10}}) {
      auto& bet = *bets.add_records();
      bet.set_dwtime(time);
      bet.set_nindex(treasure);
      bet.set_ntimes(3);
    }
    player->reply(bets);
  });
  ask(ActivityMenu::AllLottery);
  tap("个人夺宝记录");
  pass(0.2f);
  const Node* const log = withWords("[投注]", stage());
  ASSERT_TRUE(log);
  const std::string told = static_cast<const Label*>(log)->text();
  const std::string name = hero().fullname;
  EXPECT_EQ(told, "[投注] " + name +
                      "在01月15日16时02分消耗15筹码 投注了龙鳞铠碎片*20\n"
                      "[中奖] 云中鹤在01月15日16时01分抽到了龙纹宝箱*3\n"
                      "[投注] " +
                      name + "在01月15日16时00分消耗3筹码 投注了精炼石*50\n");
}

TEST_F(Treasures, AnActivityWithoutRulesShowsNone) {
  PushUI(showLotteryRules(""));
  pass(0.1f);
  // The rules are open when the lottery changes, and this update must not write the text of an
  // empty log into them.
  treasureLotteryChanged();
  EXPECT_FALSE(reads("暂无记录")) << "the log";
}

// A plain Client, since the table has to be written before the practice world is entered.
struct Editions : Client {};

TEST_F(Editions, EachHasTheTreasuresOfBothLotteries) {
  // Activity 3 is another edition of the first lottery and 4 is a copy of the second, so the
  // treasures can't be chosen by the number of the activity alone.
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,关联组,主标签,组位置,排序条目|sortId\n"
             "1,一元夺宝,30,0,0,0,0,10\n2,五元夺宝,30,0,0,0,0,20\n3,新一元夺宝,30,0,0,0,0,30\n4,五元夺宝的副本,30,0,0,0,0,20\n");
  enterPracticeWorld();
  struct Case {
    std::set<int> running;
    std::vector<const char*> prices;  // the prices on each tab
  };
  for (const Case& one : {Case{{3}, {"10"}}, {{2, 3}, {"10", "50"}}, {{4}, {"50"}}}) {
    activities::RunningActivities running;
    // All four are named each time, those not running as closed, so that nothing stays open from
    // the case before.
    for (int mainId = 1; mainId <= 4; ++mainId) {
      auto& activity = *running.add_rows();
      activity.set_subid(mainId);
      activity.set_isopen(one.running.contains(mainId));
    }
    player->reply(running);
    pass(0.1f);
    openActivities(ActivityMenu::AllLottery);
    pass(0.3f);
    ASSERT_TRUE(isOpen(lotteryPage));
    // The set gives its numbers in rising order, so the prices must be listed in that order too:
    // 10 for activity 3 comes after the price of 2 when both run.
    auto price = one.prices.begin();
    for (const int mainId : one.running) {
      tap(mydb_huodongzhu_tbl[mainId]["活动名称"].text());
      pass(0.2f);
      EXPECT_EQ(text("price"), *price++) << mainId;
    }
    findScreen(lotteryPage)->close();
  }
}

}  // namespace
