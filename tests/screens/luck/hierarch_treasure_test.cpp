/*
 * Checks the treasure board, where the points, the emptied cells and the lights on 22 positions
 * have to agree. A test usually tells a state, installs an answer to the exploring request, taps a
 * button and confirms. The prizes arrive as row numbers of a table, which gives each row its
 * position on the board, so checks of the lights go through positionOf(). The message with the
 * prizes sets the lights going, and the state carries points, cells and claimed boxes; either can
 * be missing from an answer.
 */
#include "state/hierarch_treasure.h"
#include "base/text.h"
#include "draws.h"
#include "proto/wheels.pb.h"

namespace {

struct Treasure : Draws {
  Treasure() : Draws(ActivityMenu::HierarchTreasure) {}
  static wheels::Treasure state(int points, std::uint32_t boxes = 0) {
    wheels::Treasure state;
    state.set_njf(points);
    state.set_ntimes(1);
    // Sets the lowest bits, one for each point: 5 points give 31, which empties rows 1 to 5. The
    // next untouched row is therefore points + 1.
    state.set_ncelllog((1u << points) - 1);
    state.set_nboxlog(boxes);
    return state;
  }
  static wheels::TreasureExplored found(std::vector<int> rows) {
    wheels::TreasureExplored found;
    found.set_err(1);
    for (const int row : rows) found.add_tindex(row);
    return found;
  }
  static int positionOf(int row) { return mydb_jiaozhubaozang_tbl[row]["展示序列"]; }
  // Positions count from 1, the nodes of the lights from 0.
  bool isLit(int position) { return shows(nth("light", position - 1)); }
  int lights() {
    int lit = 0;
    for (int position = 1; position <= 22; ++position) lit += isLit(position);
    return lit;
  }
  static constexpr Tag one = "explore0", batch = "explore1", reset = "reset", firstBox = "box0", price = "price0";
};

TEST_F(Treasure, ALightRunsToWhatWasWon) {
  const std::set<int> known = hierarchTreasure->cells;
  const std::int64_t before = ingots();
  tap(one);
  EXPECT_TRUE(reads("是否消耗40元宝\n探宝1次"));
  tap("确定");
  pass(0.1f);
  EXPECT_EQ(lights(), 1);
  tap(one);
  pass(0.1f);
  EXPECT_TRUE(reads("操作过快，请耐心等待探宝结束"));
  pass(2);
  std::vector<int> found;
  // The practice server decides what is won, so the test finds the row by taking away the cells
  // that were known before.
  std::ranges::set_difference(hierarchTreasure->cells, known, std::back_inserter(found));
  ASSERT_EQ(found.size(), 1u);
  const Pieces prize = Split(mydb_jiaozhubaozang_tbl[found[0]]["道具"], ":");
  const std::int64_t won = prize[0] == 701002 ? prize[1].integer() : 0;  // some prizes are ingots
  EXPECT_EQ(ingots(), before - 40 + won);
  EXPECT_EQ(lights(), 1);
  EXPECT_TRUE(isLit(positionOf(found[0])));
}

TEST_F(Treasure, TheLogTellsOfAPrizeOnceTheLightHasReachedIt) {
  tell(state(0));
  player->on<wheels::ExploreTreasure>([](const auto&) {
    player->reply(found({1}));
    player->reply(state(1));
    wheels::TreasureLog log;
    wheels::Win& win = *log.add_my();
    win.set_time(1'800'000'000);
    win.set_itemid(703004);
    win.set_count(77);
    player->reply(log);
  });
  tap(one);
  tap("确定");
  pass(0.3f);
  // The log arrived together with the prize, so the page has to keep it back while the light is
  // running.
  EXPECT_FALSE(reads("龙纹宝箱*77"));
  pass(2);
  EXPECT_TRUE(reads("龙纹宝箱*77"));
}

TEST_F(Treasure, ALightAsLongAsTheBatchLeavesEachPrizeBehind) {
  tell(state(0));
  player->on<wheels::ExploreTreasure>([](const auto&) { player->reply(found({1, 2, 3, 4, 5})); });
  tap(batch);
  EXPECT_TRUE(reads("是否消耗140元宝\n探宝5次"));
  tap("确定");
  pass(0.3f);
  // Five lights run from the start and each one stays on a prize, so the number is the same on the
  // way and at the end.
  EXPECT_EQ(lights(), 5);
  pass(2);
  EXPECT_EQ(lights(), 5);
  for (int row = 1; row <= 5; ++row) EXPECT_TRUE(isLit(positionOf(row))) << row;
}

TEST_F(Treasure, TheLastOnesTakeTheirTime) {
  // Of 22 cells, 17 points leave five and 18 leave four; a single light is slow from four on. For
  // a batch of five the change lies between eight cells left, at 14 points, and seven, at 15.
  for (const auto& [points, wins, slow] : {std::tuple(17, 1, false), {18, 1, true}, {14, 5, false}, {15, 5, true}}) {
    tell(state(points));
    player->on<wheels::ExploreTreasure>([wins](const auto&) {
      std::vector<int> rows;
      // Taken from the end, because the state has emptied the first rows already.
      for (int i = 0; i < wins; ++i) rows.push_back(22 - i);
      player->reply(found(rows));
    });
    const Tag button = wins > 1 ? batch : one;
    tap(button);
    tap("确定");
    pass(0.6f);
    tap(button);
    // After 0.6 seconds a quick light has stopped and the tap brings up the next question; a slow
    // one is still running, so no question opens.
    EXPECT_EQ(isOpen("CommonTipBox6"), !slow) << points;  // the player may continue at once
    findScreen("CommonTipBox6")->close();
    findScreen("Activity_HierarchTreasure")->close();
    open(ActivityMenu::HierarchTreasure);
  }
}

TEST_F(Treasure, WhatIsLeftComesAllAtOnce) {
  tell(state(19));
  player->on<wheels::ExploreTreasure>([](const auto&) {
    player->reply(found({20, 21, 22}));
    player->reply(state(22));
  });
  tap(batch);
  EXPECT_TRUE(reads("探宝3次"));
  tap("确定");
  // Three cells are left, so the batch of five shrinks to three and a second question says so.
  // With row 22 the board is empty, which leaves no price and nothing to tap.
  EXPECT_TRUE(reads("当前剩余奖池奖励3个，是否操作3次抽奖。"));
  tap("确定");
  pass(0.1f);
  for (const int row : {20, 21, 22}) EXPECT_TRUE(isLit(positionOf(row))) << row;
  EXPECT_EQ(text(price), "--");
  EXPECT_FALSE(shown(one)->touchable());
}

TEST_F(Treasure, TheBoardShowsWhatWasWonWhateverIsTold) {
  // The last child of a cell shows its treasure, plain while it can be won and grey when it is
  // gone.
  const auto look = [this](int row) { return shown(nth("cell", positionOf(row) - 1))->children().back()->look(); };
  tell(state(19));
  player->on<wheels::ExploreTreasure>([](const auto&) {
    player->reply(found({20, 21, 22}));
    player->reply(wheels::TreasureLog());  // the log arrives before the state
    player->reply(state(22));
  });
  tap(batch);
  tap("确定");
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(lights(), 3);

  tell(state(3));
  EXPECT_EQ(lights(), 0);
  EXPECT_EQ(look(4), Look::plain);
  player->on<wheels::ExploreTreasure>([](const auto&) { player->reply(state(4)); });  // the message with the prize was lost
  tap(one);
  tap("确定");
  // The state alone empties row 4 through its bit, so the cell turns grey although no light ran
  // there.
  pass(0.2f);
  EXPECT_EQ(look(4), Look::grey);
}

TEST_F(Treasure, NobodyPaysMoreThanHeHasAgreedTo) {
  tell(state(0));
  int asked = 0;
  player->on<wheels::ExploreTreasure>([&](const auto&) { ++asked; });
  tap(one);
  const std::string agreed = text(price);
  tell(state(10));  // a late answer
  ASSERT_NE(text(price), agreed);
  tap("确定");
  pass(0.1f);
  // The question named the price at 0 points, and the state with 10 has changed it. The first
  // confirmation therefore sends nothing and asks again with the new price; the second sends one
  // request.
  EXPECT_EQ(asked, 0);
  EXPECT_TRUE(reads("是否消耗" + text(price) + "元宝"));
  tap("确定");
  pass(0.1f);
  EXPECT_EQ(asked, 1);
}

TEST_F(Treasure, ARoundThatTheServerBeginsHasAllItsTreasures) {
  tell(state(5));
  player->on<wheels::ExploreTreasure>([](const auto&) { player->reply(found({6})); });
  tap(one);
  tap("确定");
  pass(2);
  // The state that confirms the win must leave its light on, while the drop to 0 points begins a
  // new round and puts it out.
  tell(state(6));
  EXPECT_TRUE(isLit(positionOf(6)));
  tell(state(0));
  EXPECT_EQ(lights(), 0);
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
  // Bit 3 is the box for 4 points. Once it is claimed the dot goes out, and the reset asks for its
  // price instead of sending the player to the boxes.
  tell(state(4, 1u << 3));
  EXPECT_FALSE(ActivityInfo->hasDot(ActivityMenu::HierarchTreasure));
  tap(reset);
  EXPECT_TRUE(reads("重置将消耗300元宝"));
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(hierarchTreasure->nJF, 0);
}

}  // namespace
