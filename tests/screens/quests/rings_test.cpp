/*
 * Plays the chain of fourteen ring quests through the client's screens: accepting, hunting,
 * choosing a reward, finishing at once, dying, passing midnight and fighting the boss. A typical
 * test opens the NPC's talk, taps a button, lets game time pass and then compares the screen with
 * MissionInfo and the hero's record. To reach a certain moment quickly, tests either write
 * MissionInfo directly or hand the client a message through player->reply(). State has to be in
 * place before the window that shows it is opened, and time must pass before the result of a tap
 * or message is read.
 */
#include "base/server_clock.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/fight.pb.h"
#include "proto/quests.pb.h"
#include "screens/dragon_ridge.h"
#include "screens/quests.h"
#include "state/death.h"
#include "state/fighting.h"
#include "state/goals.h"
#include "state/quests.h"
#include "state/travel.h"
#include "state/user_config.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag act = "act", finishAtOnce = "finish", progress = "rings done", claim = "claim";
constexpr Tag ok = "yes";

struct Rings : Client {
  Rings() { enterPracticeWorld(); }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  static const LoopRecord& ring() { return MissionInfo->LoopDataList; }
  // A timeout marks the test as failed but returns only from this helper, so the lines after the
  // call still run.
  void until(const std::function<bool()>& condition) { ASSERT_TRUE(soon(120, condition)); }
  void talk() {
    MissionInfo->OperateFunctionByMissionID(loopMissionRow(ring().nID));
    until([this] { return shows(act); });
    pass(0.7f);
  }
  // Changes only the client's copy of the ring; nothing is sent. In these tests status 0 is a ring
  // not yet accepted, 1 one under way, 2 one ready to be handed in, and 3 goes with the finished
  // chain.
  void set(int loop, int status) {
    MissionInfo->LoopDataList.dwLoops = loop;
    MissionInfo->LoopDataList.bStatus = status;
  }
  // Needs the reward window to be open already. The buttons carry the same tag, so they are told
  // apart by their order in the tree: the walk is depth-first, and the single, double and triple
  // claims are expected in that order.
  NodeRef claimFor(int times) {
    const Node& list = *findScreen("LoopMissionMulti")->root()->find("claims");
    std::vector<NodeRef> buttons;
    const std::function<void(const Node&)> collect = [&](const Node& node) {
      if (node.word == claim) buttons.push_back(NodeRef(const_cast<Node*>(&node)));
      for (const auto& child : node.children()) collect(*child);
    };
    collect(list);
    // Counts from 1, so claimFor(3) takes index 2; at() throws if the window holds fewer claim
    // buttons.
    return buttons.at(times - 1);
  }
};

TEST_F(Rings, TheirRowSaysWhenTheyAreAllDone) {
  quest::LoopMission done;
  done.set_dwloops(14);
  done.set_bstatus(3);
  player->reply(done);
  pass(0.2f);
  tap("[环]");
  EXPECT_TRUE(reads("环任务已全部完成"));
  PushUI(findScreen("RingTalk")->openSample());
  // The figure counts rings done, not the current ring's number: ring 1 reads 0/14 in another
  // test, while ring 14 with status 3 reads 14/14.
  EXPECT_EQ(text(progress), "14/14");
}

TEST_F(Rings, ARingIsClaimedByItselfAsFarAsTheHeroCanPay) {
  // Puts ring 1 back to "ready" on each call, so that both calls differ only in the gold. The gold
  // is set after the talk has opened, which leaves the tap to find out whether he can pay.
  const auto handIn = [this](std::int64_t gold) {
    set(1, 2);
    talk();
    hero().dwGold = gold;
    tap(act);
    pass(0.2f);
  };
  talk();
  // Two taps step the automatic claim to double, which must show in the label, in effect bit 34
  // and in dwParam1.
  for (int taps = 0; taps < 2; ++taps) tap("自动领取");
  EXPECT_EQ(text(Tag("claim text")), "自动领取：双倍");
  EXPECT_TRUE(g_GetdwEffectConfig_Bit(34));
  EXPECT_EQ(Set_Config->dwParam1, 2u);
  findScreen("RingTalk")->close();
  handIn(0);
  EXPECT_TRUE(isOpen("LoopMissionMulti")) << "he has to say what else he wants";
  findScreen("LoopMissionMulti")->close();
  handIn(10'000'000);
  EXPECT_FALSE(isOpen("LoopMissionMulti"));
}

TEST_F(Rings, AHuntIsHandedInForThreefoldExperience) {
  talk();
  EXPECT_EQ(text(progress), "0/14");
  tap(act);
  until([] { return ring().bStatus == 1; });
  tap("[环]");
  EXPECT_TRUE(soon(1, [] { return isOpen("MissionFlyTips"); })) << "to the monsters, which live on another map";
  for (int kill = 0; kill < 5; ++kill) player->slays(ring().dwMonsterID);
  until([] { return ring().bStatus == 2; });
  talk();
  // Once the kills are complete, there is nothing left to skip, so the button for finishing at
  // once has to be gone.
  EXPECT_FALSE(shows(finishAtOnce));
  tap(act);
  pass(0.2f);
  // The claim must go through with the NPC out of view, so he is removed after the reward window
  // has been asked for and before the claim is tapped.
  roleLeaves(PlayerPool.getNPCInScreenByID(mydb_huanshirenwu_tbl[ring().nID]["结束NPC"])->id);  // the NPC isn't in view
  const std::int64_t ingots = hero().dwZhuGold;
  tap(*claimFor(3));
  until([] { return ring().dwLoops == 2; });
  EXPECT_EQ(hero().dwZhuGold, ingots - 60);
  EXPECT_EQ(ring().bStatus, 0);
}

TEST_F(Rings, TheMonthCardMakesTheTripleClaimCheaper) {
  // The card is entered in both records, the practice character's and the client's, so that the
  // price shown and the price taken can agree: 48 ingots instead of 60, a fifth less.
  player->hero.set_monthcardleftdays(9);
  hero().monthcardleftdays = 9;
  talk();
  tap(act);
  until([] { return ring().bStatus == 1; });
  for (int kill = 0; kill < 5; ++kill) player->slays(ring().dwMonsterID);
  until([] { return ring().bStatus == 2; });
  PushUI(UI_LoopMissionMulti({}));
  pass(0.1f);
  EXPECT_TRUE(reads("48元宝"));
  const std::int64_t ingots = hero().dwZhuGold;
  tap(*claimFor(3));
  until([] { return ring().dwLoops == 2; });
  EXPECT_EQ(hero().dwZhuGold, ingots - 48);
}

TEST_F(Rings, HisMainQuestWaitsWhileHeChoosesWhatARingGives) {
  set(1, 2);
  talk();
  MissionInfo->goesOnByItself = true;
  quest::Quests advanced;
  // A completed main quest together with goesOnByItself would send the hero on his way; the open
  // reward window has to hold him back.
  advanced.add_quests()->set_nid(1);
  advanced.mutable_quests(0)->set_nactiontype(QUESTCOMPLETED);
  player->reply(advanced);
  tap(act);
  // Two seconds give the main quest a real chance to set off; checked at once, the missing road
  // would prove little.
  pass(2);
  EXPECT_TRUE(isOpen("LoopMissionMulti"));
  EXPECT_FALSE(roadAhead());
  findScreen("LoopMissionMulti")->close();
  pass(1);
  EXPECT_TRUE(roadAhead());
}

TEST_F(Rings, WhatHasBeenClaimedMeanwhileIsntOfferedAgain) {
  set(1, 2);
  talk();
  quest::LoopMission next;
  next.set_dwloops(2);
  next.set_bstatus(0);
  player->reply(next);
  pass(0.1f);
  EXPECT_FALSE(isOpen("RingTalk"));

  PushUI(UI_LoopMissionMulti({}));
  // The ring's number falls from 2 to 1 here, so the window has to close on a change in either
  // direction, not just when the chain advances.
  next.set_dwloops(1);  // like after midnight
  player->reply(next);
  pass(0.1f);
  EXPECT_FALSE(isOpen("LoopMissionMulti"));
}

// Otherwise, other NPCs with quests wouldn't talk to him until he closes the window.
TEST_F(Rings, WhoDiesHasLeftTheNpcWithoutAnAnswer) {
  // The unary plus turns each lambda into a plain function pointer. Without it the two would have
  // different types and couldn't share one braced list.
  for (const auto& open : {+[] { return UI_LoopMissionMulti({}); }, +[] { return UI_MoLongLing_MissionReward({}); }}) {
    const NodeRef page = open();
    PushUI(page);
    ASSERT_TRUE(*talksOfQuest);
    heroDied({}, 0);
    // The reference may be empty or may still hold a page that has left the screen; both count as
    // closed.
    EXPECT_FALSE(page && page->onScreen());
    EXPECT_FALSE(*talksOfQuest);
  }
}

TEST_F(Rings, FinishingAtOnceCostsAToken) {
  talk();
  tap(finishAtOnce);
  EXPECT_TRUE(reads("是否花费1个急脚令快速完成？"));
  tap(ok);
  EXPECT_TRUE(reads("急脚令数量不足"));
  EXPECT_EQ(ring().dwLoops, 1);
}

// Doesn't derive from Rings, whose constructor enters the world at once: the table has to be
// written before that. The price column ends in 20, which is what the hero's ingots must drop by.
struct RingPrices : Client {};
TEST_F(RingPrices, MoneyFinishesARingAtOnceWhereTheTableSaysSo) {
  writeTable("huanshirenwu", "编号,开始NPC,结束NPC,自动接受任务时间,单次秒环花费\n1,52201,52201,15,701002-20\n");
  enterPracticeWorld();
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  PushUI(findScreen("RingTalk")->openSample());
  tap(finishAtOnce);
  tap(ok);
  pass(0.3f);
  EXPECT_EQ(MissionInfo->LoopDataList.dwLoops, 2);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots - 20);
}

TEST_F(Rings, ARingThatIsTakenWhileHeIsAskedCanStillBeFinishedAtOnce) {
  constexpr int token = 802401;
  alter(*player, [](PracticeCharacter& character) { give(character, {token, 1}); });
  talk();
  tap(finishAtOnce);
  // The question was asked about ring 1 with status 0. Going to status 1 keeps the same ring, so
  // the question stays and its answer counts; further down the number changes from 2 to 3, and the
  // question has to disappear.
  until([] { return ring().bStatus == 1; });  // the talk has ended by itself
  EXPECT_TRUE(isOpen("CommonTipBox"));
  tap(ok);
  until([] { return ring().dwLoops == 2; });

  talk();
  tap(finishAtOnce);
  quest::LoopMission other;
  other.set_dwloops(3);
  player->reply(other);
  pass(0.2f);
  EXPECT_FALSE(isOpen("CommonTipBox")) << "he was asked about another one";
}

TEST_F(Rings, WhoWaitsForARingSaysThatItIsntDone) {
  talk();
  tap(act);
  until([] { return ring().bStatus == 1; });
  // With his other quests gone, touching the NPC can only lead to the ring's own answer.
  MissionInfo->quests.clear();
  npcTouched(PlayerPool.getNPCInScreenByID(mydb_huanshirenwu_tbl[ring().nID]["结束NPC"]));
  EXPECT_TRUE(reads("任务尚未完成"));
}

TEST_F(Rings, TheTripleClaimHasItsPrice) {
  // The button needs both VIP 3 and the full price. With 59 ingots against 60 it is refused, with
  // 48 against the card's 48 it is allowed, and at VIP 2 even 5000 ingots don't help, while the
  // label names the missing level.
  struct {
    int vip, ingots, monthCard;
    const char* says;
    bool allowed;
  } const cases[] = {{3, 60, 0, "60元宝", true},
                     {3, 59, 0, "60元宝", false},
                     {2, 5000, 0, "60元宝(VIP3开启)", false},
                     {2, 5000, 9, "月卡特权:\n48元宝(VIP3开启)", false},
                     {3, 48, 9, "月卡特权:\n48元宝", true}};
  set(1, 2);
  for (const auto& [vip, ingots, monthCard, says, allowed] : cases) {
    hero().VIPLevel = vip;
    hero().dwZhuGold = ingots;
    hero().monthcardleftdays = monthCard;
    PushUI(UI_LoopMissionMulti({}));
    pass(0.1f);
    EXPECT_TRUE(reads(says)) << says;
    EXPECT_EQ(claimFor(3)->touchable(), allowed) << says;
    findScreen("LoopMissionMulti")->close();
  }
}

TEST_F(Rings, MeritStandsBeforeTheItemThatARingBrings) {
  set(2, 2);
  PushUI(UI_LoopMissionMulti({}));
  const Node* merit = withWords("40", *shown("rewards"));
  ASSERT_TRUE(merit);
  EXPECT_LT(merit->screenPoint({}).x, shown("also1")->screenPoint({}).x);
}

TEST_F(Rings, ABossWaitsInAnInstanceOfItsOwn) {
  enterMap(2002, {20, 20});
  quest::RingInstance instance;
  instance.set_state(1);
  player->reply(instance);
  pass(0.1f);
  EXPECT_TRUE(reads("副本倒计时:"));
  instance.set_state(2);
  player->reply(instance);
  // Brackets the start of the warning: 34 seconds after state 2 it must not be there yet, and at
  // about 37 seconds it must. State 0 then takes it away.
  pass(34);
  EXPECT_FALSE(reads("后将被"));
  pass(3);
  EXPECT_TRUE(reads("秒后将被传出环式任务BOSS副本"));
  instance.set_state(0);
  player->reply(instance);
  pass(0.1f);
  EXPECT_FALSE(reads("后将被"));
}

TEST_F(Rings, ABossThatFallsAfterMidnightIsNoRingOfTheNewDay) {
  constexpr int boss = 7, finishingToken = 802401;
  reward(*player, {{finishingToken, boss}});
  // Each message finishes one ring for one token, so six rounds lead from ring 1 to ring 7, the
  // boss. One of the seven tokens is left over.
  for (int loop = 1; loop < boss; ++loop) {
    send_msg_9_42();
    pass(0.2f);
  }
  ASSERT_EQ(ring().dwLoops, boss);
  send(quest::RingOperation());
  ASSERT_TRUE(soon(20, [] { return !PlayerPool.getAllMonsterInScreen().empty(); }));
  // Otherwise the hero could slay the boss by himself before the clock is moved to the next day.
  setAutoFight(false);
  EXPECT_EQ(ring().bStatus, 1);
  useTestClock(static_cast<double>(server.time()) + 24 * 60 * 60);
  pass(1.5f);
  player->slays(0);
  pass(0.2f);
  EXPECT_EQ(*ringInstance, RingInstance::finished);
  EXPECT_EQ(ring().dwLoops, 1);
  EXPECT_EQ(ring().bStatus, 0) << "he hasn't even accepted it";
}

// The counterpart of the boss's midnight: here the kills were complete before the day changed, so
// ring 2 keeps status 2. Handing it in leads to ring 1 of the new day instead of ring 3.
TEST_F(Rings, AFinishedRingWaitsForHimOverNight) {
  constexpr int finishingToken = 802401;
  reward(*player, {{finishingToken, 1}});
  send_msg_9_42();
  send(quest::RingOperation());
  pass(0.2f);
  for (int kill = 0; kill < 5; ++kill) player->slays(ring().dwMonsterID);
  useTestClock(static_cast<double>(server.time()) + 24 * 60 * 60);
  pass(1.5f);
  EXPECT_EQ(ring().dwLoops, 2);
  EXPECT_EQ(ring().bStatus, 2);
  quest::RingOperation handIn;
  handIn.set_kind(1);
  handIn.set_times(1);
  send(handIn);
  pass(0.2f);
  EXPECT_EQ(ring().dwLoops, 1) << "the new day's first one";
  EXPECT_EQ(ring().bStatus, 0);
}

TEST_F(Rings, WhoCancelsTheWayOutStaysInside) {
  constexpr Tag cancel = "no";
  constexpr Tag leave = "leave";
  int left = 0;
  player->on<fight::LeaveInstance>([&](const auto&) { ++left; });
  enterMap(2002, {20, 20});
  quest::RingInstance instance;
  for (const int state : {1, 2}) {
    instance.set_state(state);
    player->reply(instance);
    pass(0.1f);
  }
  pass(36);
  ASSERT_TRUE(reads("后将被"));
  tap(cancel);
  tap(leave);
  // Neither the cancelled countdown nor the unanswered question may send LeaveInstance while this
  // time passes.
  pass(12);
  EXPECT_TRUE(reads("是否退出副本？"));
  EXPECT_EQ(left, 0);
}

TEST_F(Rings, RootsAreDugOutWhileABarFills) {
  constexpr int roots = 202;
  const auto quest = [] { return MissionInfo->GetDataByMissionID(roots); };
  MissionInfo->OperateFunctionByMissionID(roots);
  until([this] { return shows(act); });
  tap(act);
  until([&] { return quest() && quest()->nActionType == QUESTDOING; });
  EXPECT_TRUE(isOpen("MissionTips"));
  MissionInfo->OperateFunctionByMissionID(roots);
  EXPECT_TRUE(isOpen("MissionFlyTips")) << "they grow on another map";
  // Declining the flight doesn't give up the quest: he still has to reach the place where the bar
  // opens.
  tap(Tag("no"));
  until([] { return isOpen("MissonCollection"); });
  constexpr int slainInAWeek = 101;
  // Taken while the bar is still filling, so that a kill wrongly counted on completion would show
  // as a difference.
  const int slain = goals->reached[slainInAWeek];
  until([&] { return quest()->nActionType == QUESTCOMPLETED; });
  EXPECT_EQ(goals->reached[slainInAWeek], slain) << "roots are no monsters";
  pass(1);
  EXPECT_FALSE(isOpen("MissonCollection"));
}

}  // namespace
