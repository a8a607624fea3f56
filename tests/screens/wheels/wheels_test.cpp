/*
 * Plays four activity windows, the fortune wheel, the treasure board, the dragon and tiger draw
 * and the appraisal, by taps, and checks the texts, lights, dots and ingots that result. Draws
 * enters the practice world, and the fixtures built on it open their windows and construct
 * messages. A test either lets the practice server answer, or sets a handler with on and sends
 * states of its own with tell. Both go through the shared pointer server, so the world has to be
 * entered before the first message. Time must pass after a message or a tap before its effect is
 * checked.
 */
#include "state/wheels.h"
#include "base/roles.h"
#include "base/text.h"
#include "client.h"
#include "engine/list.h"
#include "practice/player.h"
#include "proto/activities.pb.h"
#include "proto/wheels.pb.h"
#include "screens/hud.h"
#include "state/activities.h"
#include "state/resources.h"

namespace {

// Not owned, and null until capture's function has run. tell and the handlers dereference it
// without a check.
Player* server = nullptr;
// Keeps the address of the player it is given, so the pointer is good as long as that player
// lives, and a later call replaces it.
const Feature capture{[](Player& player) { server = &player; }};

struct Draws : Client {
  Draws() { enterPracticeWorld(); }
  // Asks for the window by its menu and waits 0.3 s, so that a test can tap right after the call.
  void open(ActivityMenu menu) {
    send_msg_28_17(menu);
    pass(0.3f);
  }
  // Sends a message that the client hasn't asked for. The 0.1 s let the client handle it before
  // the next line looks at the screen.
  template <class Message>
  void tell(const Message& message) {
    server->reply(message);
    pass(0.1f);
  }
  // Reads the client's copy of the hero. A payment shows here after the server's message has
  // arrived, so tests pass some time before they compare.
  static std::int64_t ingots() { return PlayerPool.getHero()->dwZhuGold; }
};

// --- The fortune wheel

struct Wheel : Draws {
  Wheel() { open(ActivityMenu::Corona); }
  // The default pack 9 is one that bears a discount, as OnlyACheaperPackBearsADiscount shows.
  // Fields not set here keep their protobuf defaults.
  static wheels::FortuneWheel state(int buys, int turns, int pack = 9) {
    wheels::FortuneWheel state;
    state.set_buytime(buys);
    state.set_rolltime(turns);
    state.set_itemindex(pack);
    return state;
  }
  static constexpr int turn = 3, automatic = 4, discount = 32;
};

// Begins without a turn, so the first tap is refused with the rule for buying. Buying one pack
// gives one turn, and using it brings the count back to 0.
TEST_F(Wheel, EveryPackThatIsBoughtTurnsItOnce) {
  tap(turn);
  pass(0.1f);
  EXPECT_TRUE(reads("剩余抽奖次数不足"));
  EXPECT_TRUE(reads("每充值100元宝可购买1次"));
  tap("购买");
  EXPECT_TRUE(reads("是否花费"));
  tap("确 定");
  pass(0.2f);
  EXPECT_TRUE(reads("当前可购买7次"));
  EXPECT_TRUE(reads("抽奖次数：1次"));
  // Taken after the purchase, so that the difference of one entry can come from the turn alone.
  const std::size_t wins = fortuneWheel->log.own.size();
  tap(turn);
  pass(1);
  EXPECT_TRUE(reads("抽奖次数：0次"));
  EXPECT_EQ(fortuneWheel->log.own.size(), wins + 1);
}

// The handler counts the requests but sends no answer, which keeps the wheel waiting. A tap during
// the wait must give a message and send nothing.
TEST_F(Wheel, ASecondTapPaysForNothingWhileTheServerThinks) {
  int asked = 0;
  server->on<wheels::TurnFortuneWheel>([&asked](const auto&) { ++asked; });
  // Five turns are left, so a lack of turns can't be why the second tap is refused.
  tell(state(0, 5));
  tap(turn);
  tap(turn);
  pass(0.1f);
  EXPECT_TRUE(reads("请稍后操作，正在抽奖中！"));
  EXPECT_EQ(asked, 1);
  // Together with the 0.1 s before, this is longer than the client waits for an answer. If it
  // waited forever, one lost message would block the button.
  pass(6);  // the answer is lost
  tap(turn);
  pass(0.1f);
  EXPECT_EQ(asked, 2);
}

TEST_F(Wheel, TurnsByItselfUntilNoTurnIsLeft) {
  int left = 3;
  // Stands in for the server's bookkeeping: with 3 turns left it answers prize 3 and then 2 turns
  // left, until the last request is answered with prize 1 and 0 turns. The prize is read before
  // the decrement.
  server->on<wheels::TurnFortuneWheel>([&left](const auto&) {
    wheels::FortuneWheelTurned turned;
    turned.set_nitemindex(left);
    server->reply(turned);
    server->reply(state(0, --left));
  });
  tell(state(0, left));
  tap(automatic);
  EXPECT_TRUE(reads("自动转动会自动消耗剩余的抽奖次数，中途无法停止，是否确认？"));
  tap("确 定");
  pass(0.1f);
  // The run can't be stopped, so the button for single turns is off until the last turn is over.
  EXPECT_FALSE(shown(turn)->touchable());
  pass(5);
  EXPECT_EQ(left, 0);
  EXPECT_TRUE(shown(turn)->touchable());
}

TEST_F(Wheel, ItsIconHasADotWhileThereIsSomethingToBuyOrToTurn) {
  findScreen("Activity_Corona")->close();
  // Two turns give a dot, nothing gives none, and one possible purchase without a turn gives a dot
  // again. Only the first element names its type; the braces after it are converted to that type.
  for (const auto& [buys, turns] : {std::pair(0, 2), {0, 0}, {1, 0}}) {
    tell(state(buys, turns));
    EXPECT_EQ(ActivityInfo->hasDot(ActivityMenu::Corona), buys + turns > 0);
  }
}

TEST_F(Wheel, WhatMayBeOfferedIsToldBesideIt) {
  tap("奖池说明");
  EXPECT_TRUE(reads("活动说明：\n活动期间充值元宝"));
  EXPECT_TRUE(reads("王者融魂石"));
  // The window with the explanation must close along with the wheel, or it would be left alone on
  // the screen.
  findScreen("Activity_Corona")->close();
  EXPECT_FALSE(isOpen("Activity_Corona_Tips"));
}

TEST_F(Wheel, OnlyACheaperPackBearsADiscount) {
  for (const auto& [pack, cheaper] : {std::pair(9, true), {16, false}}) {
    tell(state(1, 0, pack));
    EXPECT_EQ(shows(discount), cheaper);
  }
}

// The first refresh asks, and the box is ticked before it is confirmed. The second must then take
// its 20 ingots without a question.
TEST_F(Wheel, WhoWantsNoMoreQuestionsIsAskedOnce) {
  constexpr int tick = 1;
  tap("刷新");
  EXPECT_TRUE(reads("是否花费20元宝刷新道具？"));
  tap(*findScreen("CommonTipBox4")->root()->find(tick));
  tap("确 定");
  pass(0.2f);
  // Taken after the first refresh has been paid, so that the 20 ingots below are those of the
  // second one.
  const std::int64_t before = ingots();
  tap("刷新");
  pass(0.2f);
  EXPECT_FALSE(isOpen("CommonTipBox4"));
  EXPECT_EQ(ingots(), before - 20);
}

// --- The hierarch's treasure

struct Treasure : Draws {
  Treasure() { open(ActivityMenu::HierarchTreasure); }
  // The lowest bits of ncelllog mark the rows already won: 4 points give 0b1111, which is rows 1
  // to 4. The shift needs points below 32; the board has 22 cells.
  static wheels::Treasure state(int points, std::uint32_t boxes = 0) {
    wheels::Treasure state;
    state.set_njf(points);
    state.set_ntimes(1);
    state.set_ncelllog((1u << points) - 1);
    state.set_nboxlog(boxes);
    return state;
  }
  // Takes rows of the table, not places on the board; positionOf translates between them. The
  // value 1 in err goes with an answer that brings prizes.
  static wheels::TreasureExplored found(std::vector<int> rows) {
    wheels::TreasureExplored found;
    found.set_err(1);
    for (const int row : rows) found.add_tindex(row);
    return found;
  }
  static int positionOf(int row) { return mydb_jiaozhubaozang_tbl[row]["展示序列"]; }
  // The lights have the tags 201 to 222, for the positions 1 to 22.
  bool isLit(int position) { return shows(200 + position); }
  int lights() {
    int lit = 0;
    for (int position = 1; position <= 22; ++position) lit += isLit(position);
    return lit;
  }
  static constexpr int one = 3, batch = 4, reset = 9, firstBox = 21;
};

TEST_F(Treasure, ALightRunsToWhatWasWon) {
  // A copy, because the draw adds the new row to the same set. The set difference below then
  // leaves just what was won.
  const std::set<int> known = hierarchTreasure->cells;
  const std::int64_t before = ingots();
  tap(one);
  EXPECT_TRUE(reads("是否消耗40元宝\n探宝1次"));
  tap("确定");
  pass(0.1f);
  // While the light runs, one cell is lit at a time. A second tap during the run must be refused,
  // not paid for.
  EXPECT_EQ(lights(), 1);
  tap(one);
  pass(0.1f);
  EXPECT_TRUE(reads("操作过快，请耐心等待探宝结束"));
  pass(2);
  std::vector<int> found;
  // Both ranges have to be sorted, which std::set provides.
  std::ranges::set_difference(hierarchTreasure->cells, known, std::back_inserter(found));
  ASSERT_EQ(found.size(), 1u);
  // The column holds the item and its count with a colon between them. If the item were 701002
  // with a count of 50, the hero would end up with 10 ingots more than before, as the draw costs
  // 40.
  const Pieces prize = Split(mydb_jiaozhubaozang_tbl[found[0]]["道具"], ":");
  const std::int64_t won = prize[0] == 701002 ? prize[1].integer() : 0;  // some are ingots
  EXPECT_EQ(ingots(), before - 40 + won);
  EXPECT_EQ(lights(), 1);
  EXPECT_TRUE(isLit(positionOf(found[0])));
}

TEST_F(Treasure, ALightAsLongAsTheBatchLeavesEachPrizeBehind) {
  // An empty board, so that all five rows in the answer are still to be won.
  tell(state(0));
  server->on<wheels::ExploreTreasure>([](const auto&) { server->reply(found({1, 2, 3, 4, 5})); });
  tap(batch);
  EXPECT_TRUE(reads("是否消耗140元宝\n探宝5次"));
  tap("确定");
  pass(0.3f);
  // A batch of five runs as five lights at once. When they stop, they must lie on the positions of
  // the five prizes, not merely be five in number.
  EXPECT_EQ(lights(), 5);
  pass(2);
  EXPECT_EQ(lights(), 5);
  for (int row = 1; row <= 5; ++row) EXPECT_TRUE(isLit(positionOf(row))) << row;
}

TEST_F(Treasure, TheLastOnesTakeTheirTime) {
  // The cases lie on both sides of the change: a single draw is quick with 17 points and slow with
  // 18, a batch of five is quick with 14 and slow with 15.
  for (const auto& [points, wins, slow] :
       {std::tuple(17, 1, false), {18, 1, true}, {14, 5, false}, {15, 5, true}}) {
    tell(state(points));
    server->on<wheels::ExploreTreasure>([wins](const auto&) {
      std::vector<int> rows;
      // Takes rows from the end of the board, 22 down to 18 for a batch, because state has marked
      // the first ones as won.
      for (int i = 0; i < wins; ++i) rows.push_back(22 - i);
      server->reply(found(rows));
    });
    const int button = wins > 1 ? batch : one;
    tap(button);
    tap("确定");
    // After 0.6 s a quick run is over and the tap opens the next question. A slow one is still
    // running, and the tap is refused.
    pass(0.6f);
    tap(button);
    EXPECT_EQ(isOpen("CommonTipBox6"), !slow) << points;  // he may go on
    findScreen("CommonTipBox6")->close();
    // Closing and reopening the window keeps a run that is still going from reaching into the next
    // case.
    findScreen("Activity_HierarchTreasure")->close();
    open(ActivityMenu::HierarchTreasure);
  }
}

TEST_F(Treasure, WhatIsLeftComesAllAtOnce) {
  // With 19 of 22 cells won, three are left. The batch button must therefore offer 3 draws instead
  // of 5, and a second question confirms this.
  tell(state(19));
  server->on<wheels::ExploreTreasure>([](const auto&) {
    server->reply(found({20, 21, 22}));
    // With all 22 points the board is empty, so the price becomes "--" and the button is switched
    // off.
    server->reply(state(22));
  });
  tap(batch);
  EXPECT_TRUE(reads("探宝3次"));
  tap("确定");
  EXPECT_TRUE(reads("当前剩余奖池奖励3个，是否操作3次抽奖。"));
  tap("确定");
  pass(0.1f);
  for (const int row : {20, 21, 22}) EXPECT_TRUE(isLit(positionOf(row))) << row;
  EXPECT_EQ(text(7), "--");
  EXPECT_FALSE(shown(one)->touchable());
}

TEST_F(Treasure, ARoundEndsOnlyWhenItsBoxesAreClaimed) {
  tell(state(4));
  EXPECT_TRUE(ActivityInfo->hasDot(ActivityMenu::HierarchTreasure));
  tap(reset);
  EXPECT_TRUE(reads("如重置会清空当前宝藏积分，请先领取宝藏奖励。"));
  tap("确定");
  tap(firstBox);
  EXPECT_TRUE(reads("本轮宝藏积分达到4点即可领取以下奖励"));
  findScreen("Common_GetRewardTips")->close();
  // Bit 3 marks the box for 4 points as claimed. With it set, the dot goes, and reset names its
  // price instead of the warning.
  tell(state(4, 1u << 3));
  EXPECT_FALSE(ActivityInfo->hasDot(ActivityMenu::HierarchTreasure));
  tap(reset);
  EXPECT_TRUE(reads("重置将消耗300元宝"));
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(hierarchTreasure->nJF, 0);
}

// --- Dragon and tiger

struct DragonTiger : Draws {
  // The defaults describe a player in the first pool who has got 6 tickets today and has recharged
  // 3200.
  static wheels::DragonTigerTickets tickets(int dragons, int tigers, int pool = 1, int gained = 6) {
    wheels::DragonTigerTickets tickets;
    tickets.set_ndragonticket(dragons);
    tickets.set_ntigerticket(tigers);
    tickets.set_ndtdayget(gained);
    tickets.set_ndayyb(3200);
    tickets.set_nitemtype(pool);
    return tickets;
  }
  static constexpr int draw = 9, automatic = 10, prompt = 41, amount = 42, exchange = 47;
};

TEST_F(DragonTiger, NewTicketsLetThePlayerDrawAgain) {
  open(ActivityMenu::DragonTiger);
  // A draw takes one ticket of both kinds, so 3 tigers without a dragon are not enough. The last
  // pair shows that the button comes back after it has been off.
  for (const auto& [dragons, tigers] : {std::pair(1, 1), {0, 3}, {2, 0}, {1, 2}}) {
    tell(tickets(dragons, tigers));
    EXPECT_EQ(shown(draw)->touchable(), dragons && tigers);
    EXPECT_EQ(ActivityInfo->hasDot(ActivityMenu::DragonTiger), dragons && tigers);
  }
}

TEST_F(DragonTiger, DrawsByItselfWhileThereAreTickets) {
  open(ActivityMenu::DragonTiger);
  tap(automatic);
  EXPECT_TRUE(reads("勾选自动抽奖会自动消耗龙劵和虎劵，是否继续？"));
  tap("确定");
  // Looks once a second, for at most 15 s, because the number of draws depends on the tickets that
  // the practice server has given.
  for (int seconds = 0; seconds < 15 && !reads("寻宝券不足，已停止自动寻宝"); ++seconds) pass(1);
  EXPECT_EQ(dragonTiger->nDragonTicket, 0);
  EXPECT_FALSE(shown(draw)->touchable());
}

TEST_F(DragonTiger, TheLightStopsOnThePrizeOfEitherPool) {
  open(ActivityMenu::DragonTiger);
  // The prizes of the second pool are numbered on from the first 12, so prize 17 lies at place 5
  // and prize 24 at place 12.
  for (const auto& [pool, prize, place] : {std::tuple(1, 5, 5), {2, 17, 5}, {2, 24, 12}}) {
    tell(tickets(1, 1, pool));
    wheels::DragonTigerDrawn drawn;
    drawn.set_prize(prize);
    tell(drawn);
    pass(2);
    for (int i = 1; i <= 12; ++i) EXPECT_EQ(shows(60 + i), i == place) << prize;
  }
}

TEST_F(DragonTiger, TheOpeningHasPrizesOfItsOwnAndNoExchange) {
  // Both menus open the same window, so it has to be set up anew for the menu it was opened with.
  for (const auto& [menu, count] :
       {std::pair(ActivityMenu::DragonTiger, "3"), {ActivityMenu::DragonTiger_Open, "5"}}) {
    open(menu);
    EXPECT_EQ(shows(exchange), menu == ActivityMenu::DragonTiger);
    EXPECT_TRUE(reads(count, *shown(11)));
    findScreen("Activity_DragonTiger")->close();
  }
}

TEST_F(DragonTiger, TellsWhatIsToBeRechargedForAllDragonTickets) {
  open(ActivityMenu::DragonTiger);
  // After 9 tickets and 3200 recharged, 1800 are missing, so the tenth ticket comes at 5000. With
  // 10 tickets nothing is left to prompt for.
  tell(tickets(1, 1, 1, 9));
  EXPECT_EQ(text(amount), "1800");
  tell(tickets(1, 1, 1, 10));
  EXPECT_FALSE(shows(prompt));
}

TEST_F(DragonTiger, ItsTokensAreExchangedAsOftenAsItIsAllowed) {
  constexpr int token = 804201, button = 5, caption = 6;
  open(ActivityMenu::DragonTiger);
  tap(exchange);
  pass(0.2f);
  // Finds the row again on every call, so that no pointer is kept over an exchange, after which
  // the list may have been filled anew.
  const auto good = [](int index) {
    return findScreen("Activity_DragonTiger_Exchange")->root()->find<List>(2)->at(index);
  };
  const std::int64_t before = heldOf(token);
  // The caption counts down from 5 to 1, and an exchange costs 2 tokens, 10 in all.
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

// --- The appraisal

struct AppraisalPage : Draws {
  AppraisalPage() { open(ActivityMenu::HuntDragon); }
  static constexpr int once = 21, tenTimes = 22, exchange = 31;
};

TEST_F(AppraisalPage, TakesIngotsAndAChance) {
  const std::int64_t before = ingots();
  const int made = g_HuntDragon_Info->nTotalTime;
  // Ten at once cost 800 ingots, less than ten single ones at 88. The total is compared with its
  // earlier value, since the practice player may have made some before.
  tap(tenTimes);
  EXPECT_TRUE(reads("是否消耗800元宝和10次鉴宝机会进行鉴宝？"));
  tap("确 定");
  pass(0.3f);
  EXPECT_TRUE(reads("恭喜获得"));
  EXPECT_EQ(g_HuntDragon_Info->nTotalTime, made + 10);
  EXPECT_EQ(ingots(), before - 800);
}

TEST_F(AppraisalPage, TenTimesNeedTenChances) {
  wheels::Appraisal state;
  // One chance short of ten: the big button must refuse without a question, while the single
  // appraisal is still offered.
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
  constexpr int dot = 32;
  // Without chances, the dot on the icon can come from the exchange alone.
  wheels::Appraisal noChances;
  tell(noChances);
  for (const auto& [can, had] : {std::pair(false, false), {true, false}, {true, true}}) {
    activities::ActivityDetail detail;
    detail.set_subid(3801);
    // The value 2 is bit 1 in both masks. The exchange is open while that bit is set in the first
    // and clear in the second.
    detail.set_canawardbit(can ? 2 : 0);
    detail.set_awardedbit(had ? 2 : 0);
    tell(detail);
    const bool open = can && !had;
    EXPECT_EQ(shown(exchange)->touchable(), open);
    EXPECT_EQ(shows(dot), open);
    EXPECT_EQ(ActivityInfo->hasDot(ActivityMenu::HuntDragon), open);
  }
}

}  // namespace
