/*
 * Plays the board game of the animal chess activity through its screen and checks both the words
 * shown and the state in animalChess. A tap on a piece or on the button for the whole board leads
 * to a question, its confirmation to a request, and the reply changes the state at once while the
 * pieces turn more slowly on the screen. Many tests therefore pass time or wait for a condition
 * between the steps. Some replace the practice server's answer or send a reply of their own, to
 * bring about orders of events that ordinary play seldom gives.
 */
#include "screens/animal_chess/chess.h"
#include "base/server_clock.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/games.pb.h"
#include "state/activities.h"
#include "state/animal_chess.h"

namespace {

constexpr Tag tickets = "tickets", buyAll = "buy board", redraw = "redraw", ranking = "ranking";

struct AnimalChess : Client {
  AnimalChess() {
    enterPracticeWorld();
    send_msg_28_17(ActivityMenu::DouShou);
    pass(0.5f);
  }
  // A failed assertion in here leaves only this helper; the test that called it runs on.
  void until(const std::function<bool()>& condition) { ASSERT_TRUE(soon(40, condition)); }
  // Positions count from 1 as in the messages, children from 0. The lookup relies on the board
  // keeping its children in the order of the positions.
  NodeRef pieceAt(int position) {
    return findScreen("Activity_DouShou_Main")->root()->find("board")->children()[position - 1]->find("piece");
  }
};

TEST_F(AnimalChess, APieceIsTurnedForATicket) {
  // Before the first piece is turned there is no board whose reward could be redrawn, so the tap
  // brings only a hint.
  tap(redraw);
  EXPECT_TRUE(reads("请先进行开局!"));
  tap(*pieceAt(7));
  EXPECT_TRUE(reads("您当前正在进行的豪华奖池的棋局"));
  tap("确定");
  pass(0.1f);
  EXPECT_EQ(text(tickets), "当前拥有入场券：59张");
  // The first piece is still turning, so this tap is refused with a hint and no second ticket is
  // spent.
  tap(*pieceAt(8));
  EXPECT_TRUE(reads("翻牌动画中，请稍后操作"));
  pass(0.5f);
  EXPECT_TRUE(animalChess->board.contains(7));
  tap(*pieceAt(8));
  EXPECT_FALSE(reads("棋局落子即代表本局开始"));
  // This question spells its button with a space, unlike the one that begins a board, and the tap
  // has to match the caption.
  tap("确 定");
  until([] { return animalChess->board.size() == 2; });
}

TEST_F(AnimalChess, ThePoolMayMoveOnWhileHeIsAsked) {
  for (const bool all : {false, true}) {
    // Set anew in each round, because the round before has left the pool at 1.
    animalChess->nServerCurPool = 2;
    all ? tap(buyAll) : tap(*pieceAt(7));
    ASSERT_TRUE(reads("您当前正在进行的"));
    const std::string before = text("question");
    animalChess->nServerCurPool = 1;
    pass(0.1f);
    EXPECT_NE(text("question"), before);
    // Cancelling keeps the board untouched for the second round; the two questions spell their
    // button differently.
    tap(all ? "取 消" : "取消");
  }
}

// A piece that was already being turned has finished the board.
TEST_F(AnimalChess, TheNextBoardMayComeWhileHeIsAsked) {
  // Sends a whole board with 60 tickets on which the positions 1 to pieces lie face up. With 0 the
  // board is a new one.
  const auto tell = [](int pieces) {
    games::Chess told;
    told.set_nticket(60);
    for (int position = 1; position <= pieces; ++position) {
      auto& piece = *told.add_detailinfo();
      piece.set_npos(position);
      piece.set_nitemindex(1);
    }
    player->reply(told);
    pass(1.5f);
  };
  tell(3);
  // Three of the 50 pieces lie face up, so the question names 47 tickets. It stays open when the
  // new board arrives and then has to name 50.
  tap(buyAll);
  EXPECT_TRUE(reads("是否花费47张入场券翻动本局剩余所有棋子"));
  tell(0);
  EXPECT_TRUE(reads("是否花费50张入场券翻动本局所有棋子"));
  tap("取 消");

  tell(3);
  tap(redraw);
  EXPECT_TRUE(isOpen("CommonTipBox4"));
  tell(0);
  EXPECT_FALSE(isOpen("CommonTipBox4")) << "no super reward is there yet";

  // Only position 50 remains face down, so that the next question is about the last piece of this
  // board.
  tell(49);
  pass(15);           // until all pieces have turned
  tap(*pieceAt(50));  // the first tap on this piece had no effect
  EXPECT_TRUE(reads("是否花费1张入场券翻动这枚棋？"));
  tell(0);
  EXPECT_FALSE(isOpen("CommonTipBox4")) << "it would begin the next board";
}

TEST_F(AnimalChess, WhoHasBoughtTheBoardBeginsNoOtherByImpatience) {
  tap(*pieceAt(1));
  tap("确定");
  pass(1);
  std::vector<int> asked;  // a single piece, or all
  std::function<void()> held;
  // The handler notes the kind of request and sends no board, so the purchase stays unanswered
  // while he goes on tapping.
  player->on<games::ChessFlip>([&](const auto& flip) { asked.push_back(flip.type()), held = player->later([] {}); });
  tap(buyAll);
  tap("确 定");
  pass(0.3f);
  tap(*pieceAt(9));
  EXPECT_TRUE(reads("翻牌动画中，请稍后操作"));
  EXPECT_FALSE(isOpen("CommonTipBox4"));
  // One entry proves that the impatient tap on piece 9 has sent no request of its own.
  EXPECT_THAT(asked, testing::ElementsAre(2));
}

TEST_F(AnimalChess, AFinishedBoardGivesWayToTheNext) {
  tap(buyAll);
  EXPECT_TRUE(reads("是否花费50张入场券翻动本局所有棋子"));
  tap("确 定");
  pass(0.2f);
  // The state knows at once that all is won, but the summary has to wait until the pieces have
  // turned.
  EXPECT_TRUE(animalChess->allgot);
  EXPECT_FALSE(reads("当前棋局奖励已全部领完"));
  pass(1);
  EXPECT_FALSE(reads("获得:")) << "most of it still lies face down";
  until([] { return reads("当前棋局奖励已全部领完"); });  // all pieces have turned
  tap(Tag("take"));
  pass(0.1f);
  EXPECT_FALSE(animalChess->begun());
  // The first board has cost 50 of the 60 tickets, so the remaining 10 can't pay for a second one.
  tap(buyAll);
  tap("确 定");
  pass(0.2f);
  EXPECT_FALSE(animalChess->begun()) << "ten tickets are left";
}

TEST_F(AnimalChess, ABoardLikeTheOneBeforeIsSummedUpAsWell) {
  // Each purchase is answered with the very same full board. The second summary must therefore not
  // depend on a difference between the old pieces and the new ones.
  player->on<games::ChessFlip>([](const auto&) {
    games::Chess told;
    told.set_nticket(60);
    told.set_allgot(true);
    for (int position = 1; position <= chessPieces; ++position) {
      auto& piece = *told.add_detailinfo();
      piece.set_npos(position);
      piece.set_nitemindex(1);
    }
    player->reply(told);
  });
  for (int board = 1; board <= 2; ++board) {
    tap(buyAll);
    if (board == 1) tap(Tag("box"));  // turns all pieces at once
    tap("确 定");
    until([] { return reads("当前棋局奖励已全部领完"); });
    tap(Tag("take"));
    pass(0.1f);
  }
}

TEST_F(AnimalChess, WhatABoardHasBroughtIsSummedUpWhateverIsToldMeanwhile) {
  tap(buyAll);
  tap("确 定");
  pass(1);
  // Ten tickets are left after the purchase and one is added, hence the 11 below. The reply also
  // clears allgot while the old pieces are still turning, yet their summary must come.
  send_msg_28_101(1);  // with the tickets, the server already sends the next board
  pass(0.2f);
  EXPECT_EQ(text(tickets), "当前拥有入场券：11张");
  EXPECT_FALSE(animalChess->allgot);
  until([] { return reads("当前棋局奖励已全部领完"); });
  tap(Tag("take"));
  pass(0.1f);
  tap(*pieceAt(7));
  EXPECT_TRUE(reads("棋局落子即代表本局开始")) << "all pieces lie face down again";
}

TEST_F(AnimalChess, APieceThatLiesFaceUpIsLeftAlone) {
  tap(*pieceAt(7));
  tap("确定");
  pass(1);
  tap(*pieceAt(7));
  EXPECT_FALSE(isOpen("CommonTipBox4"));
}

TEST_F(AnimalChess, AnotherBoardWaitsForWhoComesBackToAFinishedOne) {
  findScreen("Activity_DouShou_Main")->close();
  // The finished board is written into the state while the screen is closed, so the reopened
  // screen finds it complete without having turned a piece itself.
  animalChess->allgot = true;
  for (int position = 1; position <= chessPieces; ++position) animalChess->board[position] = 1;
  send_msg_28_17(ActivityMenu::DouShou);
  pass(0.5f);
  EXPECT_TRUE(reads("翻开任意棋子开局"));
  tap(*pieceAt(7));
  EXPECT_TRUE(reads("棋局落子即代表本局开始"));
}

TEST_F(AnimalChess, ABoardThatEndsWithoutAnotherPrizeDoesntStay) {
  games::Chess told;
  told.set_nticket(3);
  auto& piece = *told.add_detailinfo();
  piece.set_npos(7);
  piece.set_nitemindex(1);
  player->reply(told);
  pass(1);
  EXPECT_TRUE(animalChess->begun());
  // The second reply differs from the first in this flag alone. No piece is left to turn, so the
  // end of the board can't hang on an animation.
  told.set_allgot(true);
  player->reply(told);
  pass(0.5f);
  EXPECT_FALSE(animalChess->begun());
  EXPECT_TRUE(reads("翻开任意棋子开局"));
}

TEST_F(AnimalChess, PoolsFollowEachOtherDuringTheEvent) {
  constexpr int day = 24 * 60 * 60;
  tap(*pieceAt(7));
  tap("确定");
  pass(1);
  // The board has to be begun before the clock moves, since its first piece is what ties it to
  // pool 1 while the server goes on to pool 2.
  useTestClock(server.clock() + day);
  pass(3);
  EXPECT_EQ(animalChess->nServerCurPool, 2);
  EXPECT_EQ(animalChess->nCurPool, 1) << "his board keeps the pool of its first piece";
}

TEST_F(AnimalChess, EachBoardHidesASuperRewardUntilHeHasWonAllAsOftenAsThePageSays) {
  for (int board = 0; board < 5; ++board) {
    reward(*player, {{701002, 5000}});
    // A whole board costs one ticket for each piece, so the tickets are fetched before it is
    // played.
    send_msg_28_101(chessPieces);
    send_msg_28_100();
    pass(0.3f);
  }
  EXPECT_THAT(animalChess->superInfo, testing::ElementsAre(testing::Pair(803202, 2), testing::Pair(909004, 2)));
}

TEST_F(AnimalChess, WhoGivesUpASuperRewardGetsAnother) {
  for (int redrawn = 0; redrawn < 8; ++redrawn) {
    const int before = animalChess->nCurSuperAward;
    send_msg_28_102();
    pass(0.1f);
    // Compared only with the reward just given up; an earlier one may come back.
    EXPECT_NE(animalChess->nCurSuperAward, before);
  }
}

TEST_F(AnimalChess, TheServerIsAskedOnceWhatCanBeExchangedNow) {
  tap(Tag("exchange"));
  pass(0.5f);
  std::map<int, int> told;  // how often each activity was sent
  // The listener writes into told by reference, so told is declared first and outlives it.
  const Listening counting = activityDetailTold.listen([&told](int mainId) { ++told[mainId]; });
  reward(*player, {{801014, 1}});
  pass(2);
  // Without this check the loop below would pass even if no activity had been sent.
  ASSERT_FALSE(told.empty());
  for (const auto& [mainId, times] : told) EXPECT_EQ(times, 1) << mainId;
}

TEST_F(AnimalChess, AnExchangeLeavesOneLessForTheServer) {
  reward(*player, {{702001, 10}, {702003, 5}, {801001, 5}});
  tap(Tag("exchange"));
  pass(0.5f);
  tap("单服兑换");
  ASSERT_TRUE(reads("单服剩余100次"));
  send_msg_28_18(4702, 1);
  pass(0.5f);
  EXPECT_TRUE(reads("单服剩余99次"));
}

TEST_F(AnimalChess, TheBarFollowsWhatTheServerHasPlayed) {
  // Between the steps the share grows evenly: 7388 lies halfway between 4888 and 9888, and 0.3
  // halfway between 0.2 and 0.4. From 28888 on it stays at 0.8.
  const std::pair<int, float> cases[] = {{0, 0}, {4888, 0.2f}, {7388, 0.3f}, {9888, 0.4f}, {28888, 0.8f}, {90000, 0.8f}};
  for (const auto& [plays, share] : cases) EXPECT_NEAR(shareOfPlays(plays), share, 1e-4f) << plays;
}

TEST_F(AnimalChess, TheRankingKnowsTheHeroByHisName) {
  tap(ranking);
  pass(0.2f);
  EXPECT_TRUE(reads("我的参与次数：37"));
  EXPECT_TRUE(reads("我的排名：4名"));
  EXPECT_TRUE(reads("醉卧长安"));
  EXPECT_TRUE(reads("请自行查看自己的排名"));
}

TEST_F(AnimalChess, APrizeNamesWhoHoldsItsPlace) {
  // The second row covers the places 3 to 3, so its prize must name the one player who holds the
  // third place.
  writeTable("anqipaiming", "编号,奖励,最低次数,起始排名,最终排名\n1,701002:8,0,1,2\n2,701002:5,0,3,3\n");
  tap(ranking);
  pass(0.2f);
  const Node* prize = rowOf("第3名");
  ASSERT_TRUE(prize);
  // Searches this row alone, since the name also belongs in the ranking itself.
  EXPECT_TRUE(reads("青丘月", *prize));
}

}  // namespace
