/*
 * Follows the experience bead from the hunt to the claim, by hand or by itself. Slaying monsters
 * fills the bead on the practice server's side, in player->character, and the client learns of it
 * in BeadsExpInfo once time has passed. Tests change one side or the other on purpose: alter() and
 * player->character for the server, hero() for what the client believes. The setting
 * claimsByItself is shared between the settings screen and the automatic claim.
 */
#include "state/beads.h"

#include "base/globals.h"
#include "base/messages.h"
#include "base/tables.h"
#include "base/text.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/login.pb.h"
#include "screens/gains.h"
#include "screens/settings.h"
#include "world/roles.h"

namespace {

constexpr Tag ball = "bead", once = "claim1", twice = "claim2", threefold = "claim3";
constexpr int bandit = 30005;

class ExperienceBead : public Client {
 protected:
  ExperienceBead() { enterPracticeWorld(); }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  // Hunts until the client sees a full bead. It ends only where the hero can gain bead experience
  // and no automatic claim empties the bead in between.
  void fill() {
    while (!BeadsExpInfo->isFull()) {
      player->slays(bandit);
      pass(0.1f);
    }
  }
  bool canClaim(int button) { return shown(button)->touchable() && shown(button)->enabled(); }
};

TEST_F(ExperienceBead, FillsWithTheHuntAndIsClaimedThreeTimesADay) {
  tap(ball);
  EXPECT_FALSE(canClaim(once));
  fill();
  EXPECT_TRUE(reads("点击领取"));
  const std::int64_t full = BeadsExpInfo->nowexp;
  // The bead is emptied by each claim and has to be filled again, and the buttons pay one, two and
  // three times its content.
  for (const auto& [button, times] : {std::pair(once, 1), {twice, 2}, {threefold, 3}}) {
    fill();
    player->character.experience = hero().i64NowExp = 0;  // so that the hero doesn't reach the next level
    // The table's row for the level lists the rewards separated by |, one per claim, each as
    // item-amount. In "a-1|b-2" the second claim would give two of b.
    const Pieces promised = Split(Split(mydb_ball_tbl[player->character.level]["物品奖励"], "|")[times - 1], "-");
    const std::int64_t had = held(player->character, promised[0]);
    tap(button);
    pass(0.1f);
    EXPECT_EQ(player->character.experience, times * full);
    EXPECT_EQ(BeadsExpInfo->nowexp, 0);
    EXPECT_EQ(held(player->character, promised[0]), had + promised[1].integer()) << times;
  }
  findScreen("BeadsEXP")->close();
  tap(ball);
  EXPECT_TRUE(reads("今天的经验灵珠已经完成"));
  EXPECT_FALSE(isOpen("BeadsEXP"));
}

TEST_F(ExperienceBead, GainsNothingUntilTheHeroHasIt) {
  const std::int64_t opensAt = globalValue(Global::experienceBeadLevel).integer();
  // One level below the limit nothing is gained; exactly at the limit it is. The lower level comes
  // first, so no message of a gain can be on screen yet.
  for (const int early : {1, 0}) {
    alter(*player, [&](PracticeCharacter& character) {
      character.level = static_cast<int>(opensAt) - early;
      character.bead = 0;
    });
    player->slays(bandit);
    pass(0.1f);
    EXPECT_EQ(player->character.bead > 0, early == 0);
    EXPECT_EQ(reads("灵珠经验"), early == 0);
  }
}

TEST_F(ExperienceBead, FillsInTheFieldAndFasterWithVip) {
  // Works on the server's character alone, so no time has to pass before the bead is read.
  const auto gain = [](int vip, int instance) {
    player->character.bead = 0;
    player->character.vip = vip;
    player->instance = instance;
    player->slays(bandit);
    return player->character.bead;
  };
  const std::int64_t usual = gain(0, 0);
  EXPECT_GT(usual, 0);
  EXPECT_EQ(gain(10, 0), 2 * usual);
  EXPECT_EQ(gain(10, 6100), 0) << "in a dungeon";
}

TEST_F(ExperienceBead, IsClaimedByItselfWhereThePlayerWantsIt) {
  *claimsByItself = 2;
  // A double claim costs gold. Without it the bead stays full, and the claim is made up for as
  // soon as gold arrives.
  alter(*player, [](PracticeCharacter& character) { character.gold = 0; });
  fill();
  EXPECT_TRUE(BeadsExpInfo->isFull()) << "gold is short";
  alter(*player, [](PracticeCharacter& character) { character.gold = 100'000'000; });
  pass(0.3f);
  EXPECT_EQ(BeadsExpInfo->nowexp, 0);
  *claimsByItself = 0;
  fill();
  *claimsByItself = 1;
  // Changing the setting directly triggers nothing; the claim is considered when the bead is
  // reported as changed.
  beadChanged();
  pass(0.2f);
  EXPECT_EQ(BeadsExpInfo->nowexp, 0);
}

TEST_F(ExperienceBead, ThatWasFullWhenTheLineBrokeIsClaimedByItselfOnceHeIsBack) {
  *claimsByItself = 1;
  player->character.bead = BeadsExpInfo->capacity();
  send(login::Logout());
  // Waits up to ten seconds for the client to be back. The first five tenths always pass, because
  // TopBar is still open right after the logout and would end the loop too early.
  for (int tenths = 0; tenths < 100 && (tenths < 5 || isOpen("CkeckAgain") || !isOpen("TopBar")); ++tenths) pass(0.1f);
  pass(0.5f);
  EXPECT_EQ(BeadsExpInfo->nowexp, 0);
  EXPECT_EQ(BeadsExpInfo->daytime, 1);
}

TEST_F(ExperienceBead, IsClaimedAsOftenAsThePlayerHasChosenInTheEnd) {
  fill();
  const std::int64_t before = player->character.experience, full = BeadsExpInfo->nowexp;
  PushUI(UI_Seting_Main());
  // Two taps move the setting from off to single and then to double. While the settings are open
  // nothing is claimed, otherwise the first tap would already spend the bead on a single claim.
  for (int times = 1; times <= 2; ++times) {
    tap(Tag("bead claims"));
    player->slays(bandit);
    pass(0.3f);
    EXPECT_TRUE(BeadsExpInfo->isFull()) << "he hasn't done yet";
  }
  findScreen("Seting_Main")->close();
  pass(0.3f);
  EXPECT_EQ(BeadsExpInfo->nowexp, 0);
  // At least, not exactly, since the bandits slain meanwhile may add experience of their own.
  EXPECT_GE(player->character.experience, before + 2 * full);
}

TEST_F(ExperienceBead, TellsWhatAClaimIsShortOf) {
  fill();
  hero().dwGold = 0;
  hero().VIPLevel = 4;
  PushUI(UI_BeadsEXP());
  EXPECT_TRUE(canClaim(once));
  EXPECT_FALSE(canClaim(twice));
  EXPECT_FALSE(canClaim(threefold));
  EXPECT_TRUE(reads("(VIP5开启)"));
  PushUI(UI_Seting_Main());
  // The choice goes round without the threefold claim, which VIP 4 doesn't allow. Double is still
  // offered although gold is short.
  for (const char* times : {"单倍", "双倍", "关闭"}) {
    tap(Tag("bead claims"));
    EXPECT_EQ(text("bead claims text"), times) << "a claim that he isn't allowed would never come";
  }
  findScreen("Seting_Main")->close();
  // Below the level that opens the bead, a tap on the ball yields only a message.
  hero().dwLevel = 45;
  heroChanged();
  findScreen("BeadsEXP")->close();
  tap(ball);
  EXPECT_TRUE(reads("功能尚未开启"));
}

}  // namespace
