/*
 * Checks the left part of the HUD: the hero's portrait with name, level and fight power, the tabs
 * for quests and team, the row of notices, the login rewards and the gauges for stamina and battle
 * will. Most tests change the hero's record or another shared state directly, announce it with
 * heroChanged(), vipChanged() or the like, and compare what the widgets show. A changed record
 * isn't enough by itself, the announcement has to follow. Changes of fight power are also
 * celebrated after a short delay, so those tests depend on exact waiting times.
 */
#include "base/per_login.h"
#include "client.h"
#include "engine/image.h"
#include "screens/bag.h"
#include "screens/dialogs.h"
#include "screens/hud.h"
#include "state/quests.h"
#include "state/team.h"
#include "state/vip.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag name = "hero name", level = "level", fightPower = "fight power text", vipBadge = "vip", portrait = "portrait";

class LeftPanel : public Client {
 protected:
  LeftPanel() { enterPracticeWorld(); }

  HeroRecord& hero() { return *PlayerPool.getHero(); }
  // The cast to a reference throws if the widget isn't an image, so a wrong tag fails the test
  // instead of giving an empty path.
  std::string picture(int tag) { return dynamic_cast<Image&>(*shown(tag)).path(); }
  std::int64_t power() { return std::stoll(text(fightPower)); }
  void changePower(std::int64_t by) {
    hero().nFighting += by;
    heroChanged();
  }
};

TEST_F(LeftPanel, WhoHasGrownUpIsWarnedUntilHeHasReadIt) {
  PushUI(UI_BagAll());
  // The warning belongs to the step from 39 to 40, so both levels are announced. The open bag
  // holds it back, and after that it stays for at least a minute.
  for (const int level : {39, 40}) {
    hero().dwLevel = level;
    heroChanged();
  }
  pass(1);
  EXPECT_FALSE(reads("您已脱离新手保护期")) << "he reads what his bag holds";
  findScreen("BagAll")->close();
  pass(0.6f);
  pass(60);
  EXPECT_TRUE(reads("您已脱离新手保护期")) << "he may have been away";
}

TEST_F(LeftPanel, ShowsWhoTheHeroIs) {
  // Up to level 80 the number is shown as it is. After that it starts again at 1: 81 is level 1 of
  // the first turn and 107 is level 7 of the second, which begins at 101. A peak level replaces
  // both, and from VIP 11 on the badge counts anew as svip1.
  struct {
    int level, peak, vip, pk;
    const char *name, *shownLevel, *badge, *mode;
  } cases[] = {{80, 0, 0, 0, "云中鹤", "80", "vip0", "moshianniu3"},
               {81, 0, 10, 1, "[1转] 云中鹤", "1", "vip10", "moshianniu4"},
               {107, 0, 11, 3, "[2转] 云中鹤", "7", "svip1", "moshianniu2"},
               {107, 5, 12, 9, "[巅峰] 云中鹤", "5", "svip2", "moshianniu3"}};
  for (const auto& test : cases) {
    hero().dwLevel = test.level;
    hero().peaklevel = test.peak;
    hero().VIPLevel = test.vip;
    hero().pkMode = test.pk;
    heroChanged();
    EXPECT_EQ(text(name), test.name);
    EXPECT_EQ(text(level), test.shownLevel);
    EXPECT_THAT(picture(vipBadge), testing::EndsWith(std::string("/") + test.badge + ".png"));
    EXPECT_THAT(picture(890), testing::EndsWith(std::string("/") + test.mode + ".png"));
  }
}

TEST_F(LeftPanel, LeavesANewHeroToHisFirstBattle) {
  enterMap(creationMap, {20, 35});
  EXPECT_FALSE(shows(portrait));
  findScreen("LeftPanel")->close();
  // The panel is built anew while the hero is on the first map, so it has to look at the map when
  // it is made and not only when the map changes.
  G_HudLayer().add(Held<Node>(UI_MainUI_2().get()));
  EXPECT_FALSE(shows(portrait)) << "also when he comes back in the middle of it";
  enterMap(1006, {32, 33});
  EXPECT_TRUE(shows(portrait));
}

TEST_F(LeftPanel, MarksAWaitingVipReward) {
  const auto marks = [&] {
    return std::ranges::count(shown(vipBadge)->children(), "vipEff", [](const Held<Node>& child) { return child->name; });
  };
  // The repeated true shows that a second announcement adds no second mark. The flag is compared
  // as a number, so exactly one mark or none is expected.
  for (const bool waits : {true, true, false, true}) {
    VipInfo->hasCanReceiveReward = waits;
    vipChanged();
    EXPECT_EQ(marks(), waits);
  }
}

TEST_F(LeftPanel, CelebratesAChangeOfFightPower) {
  const std::int64_t before = power();
  for (const int change : {100, -37}) {
    const std::int64_t from = power();
    // Nothing opens in the first 0.05 seconds, but the window is there after a quarter of a
    // second. Until it has closed, the panel keeps the old number.
    changePower(change);
    pass(0.05f);
    EXPECT_FALSE(isOpen("FightValue"));
    pass(0.2f);
    EXPECT_TRUE(isOpen("FightValue"));
    EXPECT_EQ(power(), from) << "the number comes flying";
    pass(5);
    EXPECT_FALSE(isOpen("FightValue"));
    EXPECT_EQ(power(), from + change);
  }
  // Both changes together: 100 - 37 = 63.
  EXPECT_EQ(power(), before + 63);
}

TEST_F(LeftPanel, CelebratesOnceWhatHasChangedBehindAScreen) {
  const std::int64_t before = power();
  PushUI(UI_CommonTipBox("?"));
  // Neither change may be celebrated or shown while the box is open. When it closes, one
  // celebration covers both, from the old number to 70 more.
  for (const int change : {30, 40}) {
    changePower(change);
    pass(1);
  }
  EXPECT_FALSE(isOpen("FightValue"));
  EXPECT_EQ(power(), before);
  CloseUI_CommonTipBox();
  pass(0.5f);
  EXPECT_TRUE(isOpen("FightValue"));
  changePower(5);  // another change replaces the first one
  // The new change closes the running window at once and starts the delay again. In the end the
  // number has grown by 30 + 40 + 5 = 75.
  pass(0.05f);
  EXPECT_FALSE(isOpen("FightValue"));
  pass(5);
  EXPECT_EQ(power(), before + 75);
}

TEST_F(LeftPanel, ACelebrationThatIsBrokenOffStillCounts) {
  const std::int64_t before = power();
  changePower(30);
  pass(0.5f);
  EXPECT_TRUE(isOpen("FightValue"));
  PushUI(UI_CommonTipBox("?"));
  // These two cancel each other out while the box has cut the celebration short. The 30 from
  // before must still arrive in the panel.
  for (const int change : {10, -10}) {
    changePower(change);
    pass(0.5f);
  }
  CloseUI_CommonTipBox();
  pass(5);
  EXPECT_EQ(power(), before + 30);
}

TEST_F(LeftPanel, ANewHudCelebratesNothingOld) {
  changePower(100);
  pass(0.05f);
  // The panel closes within the delay, so the celebration that was due must be dropped with it. A
  // panel made afterwards shows the present number from the start.
  findScreen("LeftPanel")->close();
  pass(3);
  EXPECT_FALSE(isOpen("FightValue"));
  EXPECT_EQ(UI_MainUI_2()->find<Label>(fightPower)->text(), std::to_string(hero().nFighting));
}

TEST_F(LeftPanel, TheTeamHasItsTab) {
  constexpr Tag teamTab = "team tab";
  constexpr Tag create = "way caption";
  tap(teamTab);
  EXPECT_TRUE(shows(create));
  g_sendMsg_CreateTeam_5_1();
  pass(0.2f);
  EXPECT_EQ(text(Tag("member name")), hero().strName) << "without his level";
  EXPECT_FALSE(isOpen("TeamMain"));
  // Refers to the very node of the list. If the list were built again, the reference would be
  // empty after the quests have changed.
  const NodeRef member = shown("member name");
  missionsChanged();
  EXPECT_TRUE(member) << "a quest that counts on leaves the list alone";
  // The tab is chosen already, so a second tap on it opens the page of the team.
  tap(teamTab);
  EXPECT_TRUE(reads("组队", G_UILayer()));
}

TEST_F(LeftPanel, RewardsForBeingThereAreClaimedOneAfterTheOther) {
  constexpr Tag reward = "login reward", status = "reward state", slot = "reward slot";
  const auto offered = [&] { return text(Tag("reward name")); };
  const std::string first = offered();
  EXPECT_EQ(text(status), "点击领取");
  tap(reward);
  pass(0.3f);
  EXPECT_FALSE(shows(slot)) << "it flies to the bag";
  pass(1);
  EXPECT_TRUE(shows(slot));
  // With the one above this makes three claims, after which nothing is left for today. The slot
  // then stays for a while and is gone after two minutes.
  for (int i = 0; i < 2; ++i) {
    tap(reward);
    pass(1.5f);
  }
  EXPECT_NE(text(status), "点击领取") << "the next one comes tomorrow";
  EXPECT_TRUE(shows(slot));
  pass(121);
  EXPECT_FALSE(shows(slot));
}

TEST_F(LeftPanel, WhatWaitsGoesWithTheQuestBoxAndComesBack) {
  constexpr int friends = 51222;
  g_UpdateShortcutNum(Shortcut::friendRequests, 2);
  EXPECT_TRUE(shows(friends));
  // With the second argument the notices stay when the quest box goes; without it they go too.
  g_setVisiableMissionBox(false, true);
  EXPECT_TRUE(shows(friends));
  g_setVisiableMissionBox(false);
  EXPECT_FALSE(shows(friends));
  // A new number must not bring the hidden notice back, but it has to be kept for the time when
  // the box returns.
  g_UpdateShortcutNum(Shortcut::friendRequests, 3);
  EXPECT_FALSE(shows(friends));
  g_setVisiableMissionBox(true);
  EXPECT_TRUE(reads("3", *shown(friends))) << "what came meanwhile isn't lost";
}

TEST_F(LeftPanel, ARedPacketShakesInItsPlace) {
  constexpr int packets = 18413;
  g_UpdateShortcutNum(Shortcut::redPackets, 1);
  // Looks the icon up anew each time, since the row is arranged again between the frames.
  const auto x = [&] { return shown(packets)->position().x; };
  const float home = shown(packets)->parent()->centre().x;
  float least = home, most = home;
  // 50 frames of 0.02 seconds make one second, long enough to catch the icon on both sides of its
  // place.
  for (int frame = 0; frame < 50; ++frame) {
    g_UpdateShortcutNum(Shortcut::friendRequests, frame % 2);  // so that the row is arranged again in every frame
    pass(0.02f);
    least = std::min(least, x());
    most = std::max(most, x());
  }
  EXPECT_LT(least, home - 5);
  EXPECT_GT(most, home + 5);
  pass(0.5f);
  EXPECT_EQ(x(), home);
}

TEST_F(LeftPanel, StaminaIsSoldAFewTimesADay) {
  constexpr Tag buys = "buy stamina";
  constexpr Tag question = "question", yes = "yes";
  const int before = hero().nBodyNum;
  const std::int64_t ingots = hero().dwZhuGold;
  tap(buys);
  EXPECT_EQ(text(question), "是否花费20元宝,购买60体力?\n今日还可以购买: 6次");
  tap(yes);
  // No time has passed since the purchase was confirmed, so its answer can't be there yet and a
  // second question would count on old numbers.
  shown(buys)->tap();
  EXPECT_FALSE(shows(question)) << "the purchase isn't answered yet";
  pass(0.2f);
  tap(buys);
  EXPECT_EQ(text(question), "是否花费30元宝,购买60体力?\n今日还可以购买: 5次");
  // Only the first purchase has been confirmed so far: 60 more stamina for 20 ingots. The second
  // question is open but costs nothing yet.
  EXPECT_EQ(hero().nBodyNum, before + 60);
  EXPECT_EQ(hero().dwZhuGold, ingots - 20);
  tap(yes);
  pass(0.2f);
  // Two purchases are done, and these four use up the six of the day. The next tap gets a refusal
  // instead of a question.
  for (int i = 0; i < 4; ++i) {
    tap(buys);
    tap(yes);
    pass(0.2f);
  }
  tap(buys);
  EXPECT_TRUE(reads("今日购买体力的次数已用完"));
}

TEST_F(LeftPanel, BattleWillGrowsIntoAnAwakening) {
  constexpr Tag gauge = "battle will", stage = "will stage";
  constexpr int attack = 2001;
  tap(gauge);
  pass(0.2f);
  EXPECT_EQ(text(stage), "战意") << "there isn't enough of it";
  // Nine attacks fill the gauge far enough for the tap below to work, unlike the one at the start.
  // The four that follow then raise the stage to x1, and 20 seconds without a fight end it.
  for (int i = 0; i < 9; ++i) {
    tap(attack);
    pass(1);
  }
  tap(gauge);
  pass(0.2f);
  for (int i = 0; i < 4; ++i) {
    tap(attack);
    pass(1);
  }
  EXPECT_EQ(text(stage), "战意 x1");
  pass(20);
  EXPECT_EQ(text(stage), "战意");
}

TEST_F(LeftPanel, TellsRemainingTimesInWholeMinutes) {
  // Fractions of a second are dropped, then what is left is rounded up to whole minutes: 0.5 gives
  // nothing, 59 gives one minute, and 3661 gives 62 minutes, so 1时2分. Parts that are zero are left
  // out, and hours aren't turned into days.
  const std::pair<double, const char*> cases[] = {{-5, ""},      {0, ""},          {0.5, ""},     {59, "1分"},    {3599, "1时"},
                                                  {3600, "1时"}, {3661, "1时2分"}, {7199, "2时"}, {90000, "25时"}};
  for (const auto& [seconds, words] : cases) EXPECT_EQ(getFormatTime_min(seconds), words) << seconds;
}

}  // namespace
