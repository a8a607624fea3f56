/*
 * Checks the ticket draw: when its button can be touched, how drawing by itself goes on or gives
 * up, where the light stops, and what the tokens buy. tickets() builds the state message, whose
 * pool number decides which prizes fill the twelve places. A test that needs a certain answer to a
 * draw installs a handler first, because the requests go out as soon as the question after the
 * automatic button is confirmed.
 */
#include "state/dragon_tiger.h"
#include "draws.h"
#include "engine/list.h"
#include "proto/wheels.pb.h"
#include "state/resources.h"

namespace {

struct DragonTiger : Draws {
  DragonTiger() : Draws(ActivityMenu::DragonTiger) {}
  static wheels::DragonTigerTickets tickets(int dragons, int tigers, int pool = 1, int gained = 6) {
    wheels::DragonTigerTickets tickets;
    tickets.set_ndragonticket(dragons);
    tickets.set_ntigerticket(tigers);
    tickets.set_ndtdayget(gained);
    tickets.set_ndayyb(3200);
    tickets.set_nitemtype(pool);
    return tickets;
  }
  static constexpr Tag draw = "draw", automatic = "automatic", prompt = "missing", amount = "missing ingots",
                       exchange = "exchange", firstSlot = "slot0";
};

TEST_F(DragonTiger, NewTicketsLetThePlayerDrawAgain) {
  for (const auto& [dragons, tigers] : {std::pair(1, 1), {0, 3}, {2, 0}, {1, 2}}) {
    tell(tickets(dragons, tigers));
    EXPECT_EQ(shown(draw)->touchable(), dragons && tigers);
    EXPECT_EQ(ActivityInfo->hasDot(ActivityMenu::DragonTiger), dragons && tigers);
  }
}

TEST_F(DragonTiger, DrawsByItselfWhileThereAreTickets) {
  tap(automatic);
  EXPECT_TRUE(reads("勾选自动抽奖会自动消耗龙券和虎券，是否继续？"));
  tap("确定");
  // Looks once a second, for at most fifteen seconds, so the test needn't know how many draws the
  // tickets pay for.
  for (int seconds = 0; seconds < 15 && !reads("龙券或虎券不足"); ++seconds) pass(1);
  EXPECT_EQ(dragonTiger->nDragonTicket, 0);
  EXPECT_FALSE(shown(draw)->touchable());
}

TEST_F(DragonTiger, RecordsAWinWhenTheLightHasStopped) {
  // An empty log makes sure that the text looked for below can come from this draw alone.
  tell(wheels::DragonTigerLog());
  tap(draw);
  pass(0.25f);
  EXPECT_FALSE(reads("通过寻宝获得"));
  until([] { return reads("您通过寻宝获得"); });
}

TEST_F(DragonTiger, AfterADrawThatFailsHeDrawsByHandAgain) {
  enum { refused, nothingDrawn, silence };
  std::function<void()> held;
  for (const int answer : {refused, nothingDrawn, silence}) {
    player->on<wheels::DrawDragonTiger>([&held, answer](const auto&) {
      // The postponed end of the request is kept but not called, so the client hears nothing until
      // its wait of about five seconds runs out.
      if (answer == silence) held = player->later([] {});
      if (answer == nothingDrawn) player->reply(wheels::DragonTigerDrawn());
      return answer == refused ? Refusal::bagFull : Refusal::none;
    });
    // This has to bring up the question again, which works only if the failure before has switched
    // the automatic drawing off.
    tap(automatic);
    tap("确定");
    pass(answer == silence ? 5.5f : 1);
    EXPECT_TRUE(shown(draw)->touchable()) << answer;
    EXPECT_EQ(reads("服务器没有回应"), answer == silence);
  }
}

TEST_F(DragonTiger, GoesOnByItselfHoweverLateTheServerIsDone) {
  int asked = 0;
  std::function<void()> done;
  player->on<wheels::DrawDragonTiger>([&](const auto&) {
    ++asked;
    wheels::DragonTigerDrawn drawn;
    drawn.set_prize(1);
    player->reply(drawn);
    // The prize is told at once, but the request stays unfinished until done() is called. Two
    // seconds are enough for another draw, so a count that stays at one per round shows that the
    // client waits.
    done = player->later([] {});
  });
  tap(automatic);
  tap("确定");
  for (const int draws : {1, 2, 3}) {
    pass(2);
    EXPECT_EQ(asked, draws);
    done();
  }
}

TEST_F(DragonTiger, DrawingByItselfShowsThePoolThatIsDrawnFrom) {
  int asked = 0;
  player->on<wheels::DrawDragonTiger>([&](const auto&) {
    wheels::DragonTigerDrawn drawn;
    drawn.set_prize(1);
    player->reply(drawn);
    // The first answer names pool 2 for the next draw, the second one pool 1. When the second
    // request goes out the first slot must read 5, from pool 2, although the answer to it already
    // names pool 1.
    player->reply(tickets(5, 5, ++asked == 1 ? 2 : 1));
  });
  tap(automatic);
  tap("确定");
  EXPECT_TRUE(reads("3", *shown(firstSlot)));
  for (int tenths = 0; tenths < 100 && asked < 2; ++tenths) pass(0.1f);
  ASSERT_EQ(asked, 2);
  EXPECT_TRUE(reads("5", *shown(firstSlot)));
}

TEST_F(DragonTiger, TheLightStopsOnThePrizeOfEitherPool) {
  // Prizes are numbered through both pools with twelve places each, so in pool 2 prize 17 stops at
  // 17 - 12 = 5 and prize 24 at 12. The tickets are told first because they set the pool.
  for (const auto& [pool, prize, place] : {std::tuple(1, 5, 5), {2, 17, 5}, {2, 24, 12}}) {
    tell(tickets(1, 1, pool));
    wheels::DragonTigerDrawn drawn;
    drawn.set_prize(prize);
    tell(drawn);
    pass(2);
    for (int i = 1; i <= 12; ++i) EXPECT_EQ(shows(nth("light0", i - 1)), i == place) << prize;
  }
}

TEST_F(DragonTiger, TheOpeningHasPrizesOfItsOwnAndNoExchange) {
  for (const auto& [menu, count] : {std::pair(ActivityMenu::DragonTiger, "3"), {ActivityMenu::DragonTiger_Open, "5"}}) {
    open(menu);
    EXPECT_EQ(shows(exchange), menu == ActivityMenu::DragonTiger);
    EXPECT_TRUE(reads(count, *shown(firstSlot)));
    // Both menus use the same screen, so it is closed before the other one opens it.
    findScreen("Activity_DragonTiger")->close();
  }
}

TEST_F(DragonTiger, TellsWhatIsToBeRechargedForAllDragonTickets) {
  // Just the gained count differs between the two messages: at nine the prompt asks for 1800 more,
  // at ten it is gone.
  tell(tickets(1, 1, 1, 9));
  EXPECT_EQ(text(amount), "1800");
  tell(tickets(1, 1, 1, 10));
  EXPECT_FALSE(shows(prompt));
}

TEST_F(DragonTiger, ItsTokensAreExchangedAsOftenAsItIsAllowed) {
  constexpr int token = 804201;
  constexpr Tag button = "exchange", caption = "exchange text";
  tap(exchange);
  pass(0.2f);
  // Looks the row up anew on each call, so that no check holds on to one from before an exchange.
  const auto good = [](int index) { return findScreen("Activity_DragonTiger_Exchange")->root()->find<List>("goods")->at(index); };
  const std::int64_t before = heldOf(token);
  for (int times = 0; times < 5; ++times) {
    EXPECT_EQ(good(0)->find<Label>(caption)->text(), "剩余" + std::to_string(5 - times) + "次");
    good(0)->find(button)->tap();
    pass(0.2f);
  }
  EXPECT_EQ(heldOf(token), before - 5 * 2);
  EXPECT_EQ(good(0)->find<Label>(caption)->text(), "次数不足");
  EXPECT_FALSE(good(0)->find(button)->touchable());
  EXPECT_FALSE(good(6)->find(button)->touchable()) << "60 tokens are too many";
}

// Starts from Client because the table must be written before the practice world is entered, and
// the constructor of Draws enters it.
struct OtherPrizes : Client {};

TEST_F(OtherPrizes, ASmallerPoolLeavesPlacesEmpty) {
  writeTable("dragonxtight", "编号,类型,道具\n1,1,702002:1\n2,1,702003:1\n3,2,801004:1\n");
  enterPracticeWorld();
  send_msg_28_17(ActivityMenu::DragonTiger);
  pass(0.3f);
  // Two rows of the table are of type 1 and one is of type 2. Going back to pool 1 shows that a
  // place left empty by the smaller pool is filled again.
  for (const auto& [pool, prizes] : {std::pair(1, 2), {2, 1}, {1, 2}}) {
    player->reply(DragonTiger::tickets(1, 1, pool));
    pass(0.1f);
    int filled = 0;
    for (int place = 0; place < 12; ++place)
      filled += std::ranges::any_of(shown(nth("slot", place))->children(), [](const auto& icon) { return icon->visible(); });
    EXPECT_EQ(filled, prizes) << pool;
  }
}

}  // namespace
