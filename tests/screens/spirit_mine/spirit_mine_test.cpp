/*
 * Plays the spirit mine through its page: digging by hand and automatically, the ranking, the
 * privileges and the shop. The fixture opens the page for every test, and choose() changes its
 * tab. Many checks note the ingots, let time pass and compare, because digging that goes on unseen
 * would cost the player money. Some tests write to MineInfo directly and then call
 * spiritMineChanged(), so that the page shows the new values.
 */
#include "state/spirit_mine.h"

#include "base/server_clock.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "screens/events.h"
#include "state/death.h"
#include "world/roles.h"

namespace {

constexpr Tag firstVein = "vein1", secondVein = "vein2", automatic = "automatic", restore = "restore", caption = "automatic text",
              autoReset = "restores", badges = "for badges", ownRank = "own rank", page = "page", nextPage = "next",
              missing = "missing", buy = "buy";

struct SpiritMine : Client {
  SpiritMine() {
    enterPracticeWorld();
    PushUI(UI_Mine_Main());
    pass(0.5f);
  }
  // Looks only inside the tab bar, because the same words may stand elsewhere on the page.
  void choose(const char* tab) { tap(*withWords(tab, *findScreen("Mine_Main")->root()->find(Tag("tabs")))); }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
};

TEST_F(SpiritMine, AVeinIsDugForIngots) {
  EXPECT_FALSE(reads("该功能暂未开放")) << "the mine is all that its menu opens";
  const std::int64_t ingots = hero().dwZhuGold;
  const int stones = MineInfo->mine;
  tap(firstVein);
  tap(secondVein);  // ignored, because the first vein is still being dug
  pass(0.6f);
  // A single price of 20 proves that the tap on the second vein cost nothing.
  EXPECT_EQ(hero().dwZhuGold, ingots - 20);
  EXPECT_GT(MineInfo->mine, stones);
  EXPECT_TRUE(reads("灵石×"));
  EXPECT_FALSE(shown(firstVein)->touchable());
  EXPECT_TRUE(shown(secondVein)->touchable());
  // Puts the server's clock back by an hour: the second vein must still be dug in the usual time.
  server.set(server.clock() - 3600);
  tap(secondVein);
  pass(0.6f);
  EXPECT_FALSE(shown(secondVein)->touchable());
  tap(badges);
  hero().nowBadge = 1;
  tap(Tag("vein3"));
  EXPECT_TRUE(reads("充值徽章不足"));
}

TEST_F(SpiritMine, NobodyPaysForGoodsThatHisBagHasNoRoomFor) {
  constexpr int goods = 6, chest = 703003, axe = 901004;
  PracticeCharacter& character = player->character;
  // Takes away all chests and then fills the bag with axes. A count of 0 at the end thus shows
  // that none was delivered.
  spend(*player, {{chest, held(character, chest)}});
  reward(*player, {{axe, character.slots[1]}});
  const int stones = MineInfo->mine;
  send_msg_2_147(goods, 1);
  pass(0.1f);
  EXPECT_TRUE(reads("背包已满"));
  EXPECT_EQ(MineInfo->mine, stones);
  EXPECT_EQ(held(character, chest), 0);
}

TEST_F(SpiritMine, DiggingGoesOnUntilAllVeinsAreEmpty) {
  tap(automatic);
  EXPECT_EQ(text(caption), "停止挖矿");
  pass(7);
  EXPECT_EQ(MineInfo->dug.size(), 9u);
  EXPECT_EQ(text(caption), "自动挖矿");
  // With restoring switched on, the count falls below nine again instead of the digging coming to
  // an end.
  tap(autoReset);
  tap(automatic);
  pass(1);
  EXPECT_LT(MineInfo->dug.size(), 9u);
  choose("排名");
  const std::int64_t ingots = hero().dwZhuGold;
  pass(2);
  EXPECT_EQ(hero().dwZhuGold, ingots) << "he has gone elsewhere";
}

TEST_F(SpiritMine, WhoStopsWithADoubleTapPaysNoMore) {
  // Two quick taps must count as one, or the second would stop at once what the first began.
  doubleTap(automatic);
  pass(0.5f);
  EXPECT_EQ(text(caption), "停止挖矿");
  doubleTap(automatic);
  pass(0.5f);  // the last vein may still be on its way
  const std::int64_t ingots = hero().dwZhuGold;
  pass(2);
  EXPECT_EQ(hero().dwZhuGold, ingots);
}

TEST_F(SpiritMine, DiggingEndsWithHisLife) {
  // Restoring is on, so that the digging can't end merely because the veins are empty.
  tap(autoReset);
  tap(automatic);
  pass(1);
  heroDied({}, 0);
  const std::int64_t ingots = hero().dwZhuGold;
  pass(3);
  EXPECT_EQ(hero().dwZhuGold, ingots) << "the page is hidden, and he can't stop it";
}

TEST_F(SpiritMine, NothingIsDugWhereHeCantSeeIt) {
  tap(autoReset);
  tap(automatic);
  pass(1);
  tap(Tag("recharge"));
  pass(0.7f);  // the last vein may still be on its way
  const std::int64_t ingots = hero().dwZhuGold;
  pass(3);
  EXPECT_EQ(hero().dwZhuGold, ingots);
  findScreen("payMain")->close();
  // Closing the payment page doesn't resume the digging; the button offers to start it anew.
  EXPECT_EQ(text(caption), "自动挖矿");
}

TEST_F(SpiritMine, WhatWasDugStaysDugUntilItIsRestored) {
  tap(firstVein);
  pass(0.6f);
  *MineInfo = {};  // like after a new login
  findScreen("Mine_Main")->close();
  PushUI(UI_Mine_Main());
  pass(0.5f);
  EXPECT_FALSE(shown(firstVein)->touchable());
  tap(restore);
  tap(secondVein);
  pass(0.6f);
  EXPECT_TRUE(shown(firstVein)->touchable());
  EXPECT_FALSE(shown(secondVein)->touchable());
}

TEST_F(SpiritMine, WhoIsntListedLearnsWhatHeLacks) {
  choose("排名");
  pass(0.3f);
  EXPECT_EQ(text(ownRank), "11");
  EXPECT_EQ(text(page), "1/2");
  EXPECT_FALSE(shown("previous")->touchable());
  tap(nextPage);
  // The second tap comes on the last page and must not lead beyond it.
  tap(nextPage);
  EXPECT_EQ(text(page), "2/2");
  EXPECT_FALSE(shown(nextPage)->touchable());
  // The last one listed has 900 stones. With 700 he lacks 200; with 900 or 1200 nothing is
  // missing, and no negative number may appear.
  const std::pair<int, const char*> standings[] = {{700, "缺少矿石数量：200"}, {900, ""}, {1200, ""}};
  for (const auto& [own, words] : standings) {
    // Rank -1 marks the hero's own row when he isn't listed.
    MineInfo->sortData = {{1, "甲", 900}, {-1, hero().fullname, own}};  // the ranking may be older than the hero's own number
    spiritMineChanged();
    EXPECT_EQ(text(ownRank), "未入榜");
    EXPECT_EQ(text(missing), words);
  }
  MineInfo->sortData = {{1, hero().fullname, 900}};
  spiritMineChanged();
  EXPECT_EQ(text(ownRank), "1");
  EXPECT_EQ(text(page), "1/1");
}

TEST_F(SpiritMine, PrivilegesAskForStonesGained) {
  choose("特权");
  pass(0.2f);
  const int stones = MineInfo->mine;
  tap(buy);
  pass(0.2f);
  EXPECT_EQ(MineInfo->mine, stones - 200);
  EXPECT_TRUE(reads("1/5"));
  // Only the total ever gained is changed, so the button has to go by that and not by the stones
  // he holds.
  MineInfo->minehistory = 999;
  spiritMineChanged();
  EXPECT_FALSE(shown(buy)->touchable());
}

TEST_F(SpiritMine, WhatIsSoldOutIsntOffered) {
  choose("商城");
  pass(0.2f);
  ASSERT_TRUE(reads("购买"));
  // The difference is now -2, which has to be shown as 0.
  for (MineRecord::Goods& goods : MineInfo->goods) goods.buyTimes = goods.totalTimes + 2;  // the operator has lowered the limit
  spiritMineChanged();
  EXPECT_TRUE(reads("剩余：0/"));
  EXPECT_TRUE(reads("已售罄"));
  EXPECT_FALSE(reads("购买"));
}

}  // namespace
