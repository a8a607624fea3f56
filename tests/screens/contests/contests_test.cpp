// The martial contest and the killing fields, from the entrance to the prize.
#include "base/server_clock.h"
#include "base/text.h"
#include "client.h"
#include "hours.h"
#include "on_screen.h"
#include "player.h"
#include "proto/events.pb.h"
#include "screens/events.h"
#include "state/death.h"
#include "state/martial_contest.h"
#include "state/timed_events.h"
#include "world/roles.h"

namespace {

// Plays the martial contest and the last-man-standing island (map 63001) against the practice
// server and reads the results off the screen. The base fixture enters the world, signs up with
// send_msg_21_16 and moves the clock to the contest's hour, so a test starts signed up but still
// outside. From there send_msg_21_17(true) enters the contest and send_msg_21_17(false) leaves it,
// while takenTo puts the hero straight onto the island. Contest and Island start inside, where
// tell() hands the client made-up server messages, so that the display can be checked without
// playing a whole round.
struct Contests : Client {
  Contests() {
    enterPracticeWorld();  // the clock shows a Friday, an hour before the martial contest
    send_msg_21_16();
    pass(0.2f);
    useHourOf(OA_FightDebate, 600);
  }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  static int map() { return Map_GetNowMapData().MapID; }
  // Keeps the hero alive against his rivals.
  static void endure() { player->restore(player->hero.dwmaxhp(), 0); }
  template <class Message>
  void tell(const Message& message) {
    player->reply(message);
    pass(0.1f);
  }
};

TEST_F(Contests, WhoHasSignedUpFightsForHisSidesCrystal) {
  ASSERT_TRUE(soon(40, [] { return !isOpen("ActivityPush"); }));  // it has the same words as the icon
  tap("武斗大会");
  pass(0.7f);
  tap("进入活动");
  pass(1.2f);
  EXPECT_TRUE(reads("秒后全军出击"));
  EXPECT_FALSE(reads("活动倒计时："));
  EXPECT_FALSE(isOpen("EquipEnvoy_Inside"));
  pass(20);
  EXPECT_FALSE(reads("秒后全军出击"));
  EXPECT_TRUE(reads("活动倒计时：00:19:"));
  tap("退出");
  EXPECT_TRUE(reads("确定退出武斗大会？"));
  tap("取消");
  // The test gives the hero no orders here. Refilling his health after each second keeps his own
  // death from taking him out before his side has won.
  for (int seconds = 0; seconds < 160; ++seconds, endure()) pass(1);
  EXPECT_TRUE(isOpen("FightDebate_End"));
  EXPECT_EQ(map(), 1006) << "nobody goes on fighting";
  tap("确 定");
  EXPECT_FALSE(isOpen("FightDebate_Inside"));
  PushUI(UI_EquipEnvoy(OA_FightDebate));
  pass(0.7f);
  EXPECT_FALSE(reads("本场武斗大会您没有报名"));
  tap("进入活动");
  pass(0.3f);
  EXPECT_TRUE(reads("本场已经全胜，请等待下一场"));
  EXPECT_EQ(map(), 1006);
}

TEST_F(Contests, WhoeverLeavesBeforeTheEndHasGivenUp) {
  send_msg_21_17(true);
  pass(0.3f);
  ASSERT_EQ(insideEvent->kind, OA_FightDebate);
  send_msg_21_17(false);
  pass(0.3f);
  ASSERT_EQ(insideEvent->kind, 0);
  EXPECT_EQ((*ActivityState)[OA_FightDebate]._EnterTime, 0);
  // Neither asking to enter nor signing up anew may bring him back. Both requests go out before
  // the clock moves, so one wait covers both answers.
  send_msg_21_17(true);
  send_msg_21_16();  // signs up for the round that is already on
  pass(0.3f);
  EXPECT_EQ(insideEvent->kind, 0);
  EXPECT_EQ((*ActivityState)[OA_FightDebate]._EnterTime, 0);
}

TEST_F(Contests, WhoHasFallenAndRevivesInTownCanComeBack) {
  send_msg_21_17(true);
  pass(0.3f);
  ASSERT_EQ(insideEvent->kind, OA_FightDebate);
  // Restoring the negative of his present health takes all of it, so he falls without leaving the
  // contest of his own accord.
  player->restore(-player->hero.nnowhp(), 0);
  pass(60);
  EXPECT_EQ(martialContest->mykill, 0) << "only the others have fought";
  SendMsg_7_9(ReviveAt::town);
  pass(0.3f);
  ASSERT_EQ(insideEvent->kind, 0);
  ASSERT_TRUE(hero().alive());
  send_msg_21_17(true);
  pass(0.3f);
  EXPECT_EQ(insideEvent->kind, OA_FightDebate);
}

TEST_F(Contests, TheMapLeadsNobodyOutOfAFight) {
  // The second way starts on the island, because nothing leads him out between the two rounds.
  const std::function<void()> ways[] = {[] { player->takenTo(63001, {19, 30}); }, [] { send_msg_21_17(true); }};
  for (const auto& enter : ways) {
    enter();
    pass(1.2f);
    tap(Tag("map"));
    EXPECT_TRUE(reads("该活动无法开启小地图"));
    EXPECT_FALSE(isOpen("WorldMap"));
    pass(3);  // until the messages are gone
  }
}

struct Contest : Contests {
  Contest() {
    send_msg_21_17(true);
    pass(0.3f);
  }
};

TEST_F(Contest, PlacesFollowTheServersOrder) {
  events::ContestKills kills;
  // Leaves a field unset when it gets a null name or no zone, so the list also meets incomplete
  // entries.
  const auto add = [&](const char* name, int kill, std::optional<int> zone) {
    auto& fighter = *kills.add_info();
    if (name) fighter.set_name(utf2asc(name));
    fighter.set_kill(kill);
    if (zone) fighter.set_zone(*zone);
  };
  add("甲", 3, 2);
  add("乙", 9, {});
  add(nullptr, 9, 1);
  add(hero().fullname.c_str(), 8, 1);
  tell(kills);
  // The hero comes fourth in the message, but only the nameless fighter and he are in zone 1, in
  // that order, so his place is 2.
  EXPECT_EQ(textOn("FightDebate_Inside", Tag("own place")), "2");
  EXPECT_FALSE(reads("乙"));
  // Drops the hero's own entry. His place must then turn to "未上榜" instead of staying at 2.
  kills.mutable_info()->RemoveLast();
  tell(kills);
  EXPECT_EQ(textOn("FightDebate_Inside", Tag("own place")), "未上榜");
}

TEST_F(Contest, AFallenCrystalHasNoBar) {
  events::ContestSides sides;
  sides.set_bluehp(5733);
  sides.set_bluemaxhp(10000);
  sides.set_redhp(0);
  // A maximum of 0 leaves nothing to divide by, so the share has to be settled as 0.00% without a
  // quotient. The blue side is the plain case: 5733 of 10000 is 57.33%.
  sides.set_redmaxhp(0);
  tell(sides);
  EXPECT_EQ(textOn("FightDebate_Inside", Tag("blue share")), "57.33%");
  EXPECT_TRUE(on("FightDebate_Inside", Tag("blue fill")));
  EXPECT_EQ(textOn("FightDebate_Inside", Tag("red share")), "0.00%") << "of nothing, nothing is left";
  EXPECT_FALSE(on("FightDebate_Inside", Tag("red fill")));
}

TEST_F(Contests, TheLastOneOnTheIslandWins) {
  // The clock still shows the contest's hour, so this first attempt to enter the island must be
  // refused.
  PushUI(UI_EquipEnvoy(OA_KillingFields));
  pass(0.7f);
  tap("进入副本");
  pass(1.5f);
  EXPECT_TRUE(reads("活动未开启"));
  useHourOf(OA_KillingFields);
  PushUI(UI_EquipEnvoy(OA_KillingFields));
  pass(0.7f);
  tap("进入副本");
  pass(1.5f);
  ASSERT_EQ(map(), 63001);
  EXPECT_TRUE(reads("目标：存活到最后获胜"));
  EXPECT_FALSE(reads("[听雪楼]")) << "everybody fights for himself";
  EXPECT_TRUE(reads("战斗开启倒计时：00:5"));
  // The countdown stood at fifty-odd seconds, so 54 more leave fewer than ten. The next 8 seconds
  // then carry it past the start.
  pass(54);
  EXPECT_TRUE(reads("战斗开启倒计时：00:0"));
  pass(8);
  EXPECT_TRUE(reads("杀 戮 开 始 ！"));
  EXPECT_TRUE(reads("战斗剩余时间：29:"));
  pass(6);
  EXPECT_FALSE(reads("杀 戮 开 始 ！"));
  for (int seconds = 0; seconds < 200; ++seconds, endure()) pass(1);
  EXPECT_FALSE(isOpen("KillingFieldsVictory")) << "his rivals are still there";
  EXPECT_FALSE(reads("杀戮之地，剩余3人")) << "which was announced long ago";
  tap("挂机");
  // Stops as soon as the window opens, since that window closes by itself after about ten seconds
  // and would be missed by a fixed wait.
  for (int seconds = 0; seconds < 60 && !isOpen("KillingFieldsVictory"); ++seconds, endure()) pass(1);
  EXPECT_TRUE(reads("恭喜你，成为真正的杀戮之王！"));
  EXPECT_TRUE(reads("本次活动您排名第1，可获得奖励如下"));
  pass(10.5f);
  EXPECT_FALSE(isOpen("KillingFieldsVictory"));
  EXPECT_EQ(map(), 1006);
  EXPECT_FALSE(isOpen("KillingFields"));
  EXPECT_TRUE(reads("[听雪楼]"));
}

TEST_F(Contests, WhoeverIsSlainOnTheIslandHasAPlaceButIsPaidOnceADay) {
  for (const bool isFirst : {true, false}) {
    player->takenTo(63001, {19, 30});
    // Waits out the minute before the fighting starts, so that he is slain in the fight itself.
    pass(64);
    const std::int64_t before = hero().i64NowExp;
    player->restore(-player->hero.nnowhp(), 0);
    pass(3.2f);
    EXPECT_TRUE(reads("很遗憾，你没能生存到最后！"));
    EXPECT_TRUE(reads("未进入前10"));
    EXPECT_EQ(reads("可获得奖励如下"), isFirst);
    EXPECT_EQ(hero().i64NowExp > before, isFirst);
    pass(12);
  }
}

struct Island : Contests {
  Island() {
    player->takenTo(63001, {19, 30});
    pass(0.3f);
  }
  // Takes the age of the round in seconds, because the message carries the moment of its
  // beginning.
  void state(bool fights, std::int64_t since, int players) {
    events::KillingFields told;
    told.set_killbegin(fights);
    told.set_gamebegin(server.time() - since);
    told.set_playernum(players);
    tell(told);
  }
};

TEST_F(Island, BigNoticesStayForFiveSeconds) {
  constexpr Tag notice = "notice words";
  const struct {
    int players;
    const char* says;
  } cases[] = {
      {11, "(not shown)"}, {10, "杀戮之地，剩余10人"}, {4, "(not shown)"}, {5, "杀戮之地，剩余5人"}, {3, "杀戮之地，剩余3人"}};
  EXPECT_EQ(textOn("KillingFields", notice), "杀戮之地活动还有1分钟正式开启");
  pass(5);
  for (const auto& [players, says] : cases) {
    state(true, 20, players);
    EXPECT_EQ(textOn("KillingFields", notice), says);
    pass(2);
    // Two seconds later the round is 22 seconds old instead of 20, so the message names nearly the
    // same beginning and counts as a repetition.
    state(true, 22, players);
    // With the waits inside tell(), the notice is now 5.1 seconds old but was repeated 3 seconds
    // ago. After another 2.5 seconds the repetition is 5.5 seconds old, and the notice must be
    // gone.
    pass(2.9f);
    EXPECT_EQ(textOn("KillingFields", notice), says) << "told again, it stays longer";
    pass(2.5f);
    EXPECT_EQ(textOn("KillingFields", notice), "(not shown)");
  }
}

TEST_F(Island, WhoHasFallenIsConsoled) {
  // Ranks 10 and 11 lie on both sides of the limit up to which the exact place is told.
  const struct {
    int rank;
    const char* says;
  } cases[] = {{10, "本次活动您排名第10，"}, {11, "本次活动您排名未进入前10，"}};
  for (const auto& [rank, says] : cases) {
    events::KillingFieldsEnd over;
    over.set_rank(rank);
    over.set_prize("702003,2");
    tell(over);
    EXPECT_TRUE(reads("很遗憾，你没能生存到最后！"));
    EXPECT_THAT(textOn("KillingFieldsVictory", Tag("place")), testing::StartsWith(says));
    EXPECT_TRUE(on("KillingFieldsVictory", Tag("prize0")));
    EXPECT_FALSE(on("KillingFieldsVictory", Tag("prize1")));
    arrive();
    tap(*on("KillingFieldsVictory", Tag("prize0")));
    EXPECT_TRUE(isOpen("BagItem_GainAll")) << "it tells what it is";
    findScreen("BagItem_GainAll")->close();
    arrive();
    tap(*on("KillingFieldsVictory", Tag("close")));
  }
}

}  // namespace
