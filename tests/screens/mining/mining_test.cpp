/*
 * Takes a hero into the mine, lets him dig ore and have it appraised, and checks what the panel
 * says about ores, the guard and the exchanges. The fixture enters the practice world, and most
 * tests then go in through the page NewYearMining. Some wait for the practice server to act,
 * others send its Mine message by hand to reach one state exactly. Waiting is done in steps of a
 * second with an upper bound, so a hero who never digs ends in a failed check and not in an
 * endless loop.
 */
#include "player.h"

#include "client.h"
#include "practice/belongings.h"
#include "practice/strikes.h"
#include "proto/events.pb.h"
#include "screens/mining.h"
#include "state/quests.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag putIn = "put in", appraise = "appraise", slot = "ore";
constexpr int ore = 804501;

struct Mining : Client {
  Mining() { enterPracticeWorld(); }
  static int held(int item) { return PackageInfo.getBagItemNumNotInBaiTan(item); }
};

TEST_F(Mining, OresAreDugAndAppraised) {
  PushUI(UI_NewYearMining());
  // The hero changes maps behind the open page, which must survive that. Only entering the mine
  // itself closes it.
  enterMap(1005, {31, 30});
  EXPECT_TRUE(isOpen("NewYearMining")) << "he reads on while his hero walks";
  tap("进入矿洞");
  pass(1);
  ASSERT_EQ(Map_GetNowMapData().nSpecialMark, MapMark::springMine);
  EXPECT_FALSE(isOpen("NewYearMining"));
  EXPECT_TRUE(reads("原矿石剩余数量：4"));
  EXPECT_TRUE(reads("今日剩余采矿次数：10"));
  g_FindNPCandOpenPanel(52622);
  for (int seconds = 0; seconds < 60 && held(ore) == 0; ++seconds) pass(1);
  ASSERT_EQ(held(ore), 1);
  EXPECT_TRUE(reads("今日剩余采矿次数：9"));

  PushUI(UI_MiningPanel());
  tap(appraise);
  EXPECT_TRUE(reads("请先放入矿石"));
  tap(putIn);
  tap("确 定");
  EXPECT_TRUE(reads("请先选中鉴定的矿石"));
  const NodeRef grid = findScreen("MiningPanel_Cell")->root()->find(Tag("ores"));
  // The first ore lies 40 units in from the left and the upper edge of the grid. As y grows
  // upwards, the distance from the top is taken from the height.
  const Vec2 first = grid->screenPoint({40, grid->size().height - 40});
  tapAt(first);
  // Without the tap on an ore, the same button has just answered that one must be chosen.
  tap("确 定");
  EXPECT_TRUE(shows(slot));
  EXPECT_TRUE(reads("40%"));
  tap(slot);
  EXPECT_FALSE(shows(slot)) << "a tap takes it out again";
  tap(putIn);
  tapAt(first);
  tap("确 定");
  constexpr int dew = 702021;
  tap(appraise);
  // The dew arrives between the tap and the result. The message about the appraisal must name what
  // the ore gave and leave this gain out.
  reward(*player, {{dew, 1}});  // the hero goes on hunting meanwhile
  pass(0.3f);
  EXPECT_TRUE(reads("获得:"));
  EXPECT_FALSE(reads("获得:" + itemName(dew)));
  EXPECT_EQ(held(ore), 0);
  EXPECT_FALSE(shows(slot));
}

TEST_F(Mining, NewOresEndTheDigging) {
  PushUI(UI_NewYearMining());
  tap("进入矿洞");
  pass(1);
  // This opens the digging window directly, without a hero who walks to an ore.
  gatheringTold(10);
  ASSERT_TRUE(isOpen("MissonCollection"));
  events::Mine mine;
  mine.set_digtimes(7);
  mine.set_bossalive(false);
  player->reply(mine);
  pass(0.1f);
  EXPECT_TRUE(isOpen("MissonCollection"));
  // The same message is sent three times with one more field set. The digging goes on after the
  // first, ends with the second, which tells of new ores, and the guard is announced with the
  // third.
  mine.set_refreshminetime(1);
  player->reply(mine);
  pass(0.1f);
  EXPECT_FALSE(isOpen("MissonCollection"));
  EXPECT_FALSE(reads("可击杀")) << "the guard is there when the server says so";
  mine.set_bossalive(true);
  player->reply(mine);
  pass(0.1f);
  EXPECT_TRUE(reads("可击杀"));
}

TEST_F(Mining, TheGuardIsAwayForAsLongAsThePanelSays) {
  PushUI(UI_NewYearMining());
  tap("进入矿洞");
  pass(1);
  const auto isThere = [] {
    return std::ranges::any_of(PlayerPool.getAllMonsterInScreen(), [](const auto& role) { return role->fullname == "矿洞守卫"; });
  };
  // The hero is put down by the guard instead of walking there.
  player->at.cell = {15, 3};
  for (int seconds = 0; seconds < 120 && isThere(); ++seconds) {
    for (const auto& role : PlayerPool.getAllMonsterInScreen()) strikes(heroAsFighter(*player), role->id, 1000);
    // Healing him each second keeps him alive until the guard has fallen, which may take up to 120
    // rounds.
    player->restore(player->hero.dwmaxhp(), 0);
    pass(1);
  }
  ASSERT_FALSE(isThere());
  // The unfinished number fits all times from 1分50 to 1分59. So the guard must still be away after
  // 110 seconds and must be back after 125.
  EXPECT_TRUE(reads("矿洞守卫刷新：1分5"));
  pass(110);
  EXPECT_FALSE(isThere());
  pass(15);
  EXPECT_TRUE(isThere());
  EXPECT_TRUE(reads("可击杀"));
}

TEST_F(Mining, TheDeadDigNoMore) {
  PushUI(UI_NewYearMining());
  tap("进入矿洞");
  pass(1);
  g_FindNPCandOpenPanel(52622);
  soon(30, [&] { return isOpen("MissonCollection"); });
  ASSERT_TRUE(isOpen("MissonCollection"));
  // He dies on the server's side while the digging is under way. Four seconds later no ore may
  // have reached his bag.
  player->hero.set_nnowhp(0);
  pass(4);
  EXPECT_EQ(held(ore), 0);
}

TEST_F(Mining, WhatHasBeenDugComesAgainWhenThePanelSays) {
  useTestClock(1'800'003'600 - 60);  // a minute before 17:00
  PushUI(UI_NewYearMining());
  tap("进入矿洞");
  pass(1);
  g_FindNPCandOpenPanel(52622);
  for (int seconds = 0; seconds < 40 && held(ore) == 0; ++seconds) pass(1);
  EXPECT_TRUE(reads("原矿石剩余数量：3"));
  EXPECT_FALSE(PlayerPool.getNPCInScreenByID(52622));
  EXPECT_TRUE(reads("1分钟后刷新原矿"));
  // The clock jumps to two seconds past the hour. The ore that was dug is there again, and the
  // panel counts a whole hour to the next time.
  useTestClock(1'800'003'602);
  pass(1.5f);
  EXPECT_TRUE(reads("原矿石剩余数量：4"));
  EXPECT_TRUE(PlayerPool.getNPCInScreenByID(52622));
  EXPECT_TRUE(reads("60分钟后刷新原矿"));
}

TEST_F(Mining, TheWayInLeadsBackToTheCave) {
  PushUI(UI_NewYearMining());
  tap("进入矿洞");
  pass(1);
  // He is already inside, so going in once more must close the page and leave him on this cell.
  const MapCell here = PlayerPool.getHero()->logicPos;
  PushUI(UI_NewYearMining());
  tap("进入矿洞");
  pass(0.5f);
  EXPECT_FALSE(isOpen("NewYearMining")) << "it would cover the cave";
  EXPECT_EQ(PlayerPool.getHero()->logicPos, here);
}

// This derives from Client and not from Mining, whose constructor would enter the practice world
// before the test could write its table.
struct Operators : Client {};
TEST_F(Operators, AnExchangeMayAskForMoney) {
  writeTable("duihuan", "ID,兑换次数,消耗物品,获得物品\n1,10,701001-500,801041-2\n");
  enterPracticeWorld();
  PushUI(UI_NewYearMining());
  pass(0.3f);
  ASSERT_TRUE(shows("claim"));
  // The price is 500 of item 701001 and no ore, and the hero can pay it, so the button must be
  // active.
  EXPECT_TRUE(shown("claim")->touchable());
}

TEST_F(Mining, ExchangesAreLimitedAndAskForOres) {
  PushUI(UI_NewYearMining());
  pass(0.3f);
  EXPECT_TRUE(reads("限兑：10次"));
  EXPECT_TRUE(reads("进入等级：80级"));
  const NodeRef exchange = shown("claim");
  ASSERT_TRUE(exchange);
  EXPECT_FALSE(exchange->touchable());  // the hero has no ores yet
}

}  // namespace
