/*
 * Plays the page of a tree that takes prayers and grows through stages, once for each of two
 * activity menus. The fixture hands its menu to Draws, and the tests then tap by tag or tell the
 * client a tree state through grow. Both editions share the screen Activity_PrayTree and differ in
 * the table of stages behind it. The checks read words, blocks and the global wishingTree, and
 * pass gives the client time between a tap and its result.
 */
#include "state/wishing_tree.h"
#include "draws.h"
#include "practice/refusals.h"
#include "proto/draws.pb.h"

namespace {

struct WishingTreePage : Draws {
  explicit WishingTreePage(ActivityMenu menu = ActivityMenu::PrayTree) : Draws(menu) {}
  static constexpr Tag once = "pray", tenTimes = "pray ten", growth = "growth", level = "level", breakthroughs = "breakthroughs",
                       nextStage = "next stage", firstPacket = "packet0";
  // The screen must be open and must have the block, since both are dereferenced.
  static bool stands(Tag block) { return findScreen("Activity_PrayTree")->root()->find(block)->onScreen(); }
  void grow(int times, int points, int stage) {
    draws::WishingTree tree;
    tree.set_ntimes(times);
    tree.set_npoint(points);
    tree.set_nlev(stage);
    tell(tree);
  }
};
struct WishingTreeOfNewServers : WishingTreePage {
  WishingTreeOfNewServers() : WishingTreePage(ActivityMenu::PrayTree_Open) {}
};

TEST_F(WishingTreePage, APrayerIsRewardedAndCanBeRepeated) {
  tap(tenTimes);
  pass(0.2f);
  tap(once);
  EXPECT_TRUE(reads("正在祈愿中，请稍后"));
  pass(1);
  EXPECT_FALSE(reads("获得:")) << "the packet hasn't opened yet";
  until([] { return reads("再来10次"); });
  // The first ten prayers took the count from 36 to 26, and the button that repeats them costs ten
  // more. The single tap above was refused, or this would be 25.
  EXPECT_EQ(wishingTree->nTimes, 26);
  tap("再来10次");
  pass(0.2f);
  EXPECT_EQ(wishingTree->nTimes, 16);
  until([] { return reads("再来10次"); });
  findScreen("Activity_PrayTree")->close();
  tap("再来10次");
  pass(0.2f);
  EXPECT_EQ(wishingTree->nTimes, 16) << "nobody prays to a tree out of sight";
}

TEST_F(WishingTreePage, ShowsItsStage) {
  grow(9, 80, 2);
  EXPECT_TRUE(reads("恭喜你，神树成功从Lv1升阶至Lv2 ！"));
  EXPECT_EQ(text(growth), "80/200");
  EXPECT_TRUE(shows(nth(firstPacket, 6)));
  EXPECT_FALSE(shows(nth(firstPacket, 7)));
  tap(tenTimes);
  EXPECT_TRUE(reads("祈愿次数不足"));
  grow(0, 200, 2);
  EXPECT_EQ(text(growth), "已满值");
  EXPECT_FALSE(stands(breakthroughs));
  EXPECT_TRUE(stands(nextStage));
  grow(0, 0, 6);
  EXPECT_EQ(text(level), "Lv.5") << "the last row only ends the table";
  EXPECT_EQ(text(growth), "已满值");
  EXPECT_FALSE(stands(nextStage));
}

TEST_F(WishingTreePage, ARefusedPrayerKeepsNobodyWaiting) {
  int asked = 0;
  // This handler takes the place of the practice server's answer. The second tap can only be
  // counted if the refusal ended the wait that the first one began.
  player->on<draws::Pray>([&asked](const auto&) {
    ++asked;
    refuse(*player, Refusal::bagFull);
  });
  for (const int times : {1, 2}) {
    tap(once);
    pass(0.2f);
    EXPECT_EQ(asked, times);
  }
}

TEST_F(WishingTreeOfNewServers, HasStagesOfItsOwn) {
  grow(1, 0, 5);
  EXPECT_EQ(text(level), "Lv.4") << "it has one less";
}

TEST_F(WishingTreePage, HasGrownAsMuchInItsEditionForNewServers) {
  tap(tenTimes);
  pass(0.2f);
  const std::string grown = text(growth);
  findScreen("Activity_PrayTree")->close();
  open(ActivityMenu::PrayTree_Open);
  EXPECT_EQ(text(growth), grown);
}

TEST_F(WishingTreeOfNewServers, ItsIconHasADotWhileThePlayerCanPray) {
  // One prayer comes first, so that the second round shows the dot going away again.
  for (const int prayers : {1, 0}) {
    grow(prayers, 0, 1);
    EXPECT_EQ(ActivityInfo->hasDot(ActivityMenu::PrayTree_Open), prayers > 0);
  }
}

}  // namespace
