/*
 * Follows the hero through his quests: from the tracker to an npc, through the talk and its
 * answer, and on to the features and flights that a quest leads to. A test starts something with a
 * tap, a server message or a call such as travel, lets time pass in steps, and looks at what is
 * open and where the hero is heading. With Switch_AutoMission_MainLine or goesOnByItself the game
 * acts for the player, and many of the tests settle when it has to wait for him instead.
 */
#include "base/covered.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/fight.pb.h"
#include "proto/quests.pb.h"
#include "screens/bag.h"
#include "screens/events.h"
#include "screens/world.h"
#include "state/death.h"
#include "state/fighting.h"
#include "state/quests.h"
#include "state/travel.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag firstRow = "quest0", firstWords = "quest text0";
constexpr int automatic = 6017;
constexpr Tag act = "act", caption = "act text";

class NpcTalk : public Client {
 protected:
  NpcTalk() { enterPracticeWorld(); }
  static const HeroRecord& hero() { return *PlayerPool.getHero(); }
  // Changes the server's hero as well as telling the client, so later answers agree that he is
  // dead until liveAgain asks for his revival on the spot.
  static void die() {
    player->hero.set_nnowhp(0);
    player->reply(player->hero);
    player->reply(fight::HeroDies());
    pass(0.1f);
  }
  static void liveAgain() {
    SendMsg_7_9(ReviveAt::place);
    pass(1);
    EXPECT_TRUE(hero().alive());
  }
};

TEST_F(NpcTalk, AQuestIsDoneFromTheTrackerAlone) {
  const std::int64_t gold = hero().dwGold;
  EXPECT_THAT(text(firstWords), testing::StartsWith("[主]城主的召见(可接)"));
  for (const char* words : {"接受任务", "完成任务"}) {
    tap(firstRow);
    // Looks every second instead of waiting a minute at once, because a talk left alone is
    // answered for the hero after some seconds.
    for (int second = 0; second < 60 && !shows(act); ++second) pass(1);
    EXPECT_EQ(text(caption), words);
    tap(act);
    pass(0.2f);
  }
  EXPECT_THAT(text(firstWords), testing::StartsWith("[主]失踪的古剑(可接)"));
  // The gain is exactly the reward in the table, so taking the quest pays nothing.
  EXPECT_EQ(hero().dwGold, gold + mydb_questinfo_tbl[1]["任务奖励金钱数量|ngoldnum"]);
}

TEST_F(NpcTalk, WhatWasHandedInWhileTheAnswerWasLateIsPaidOnce) {
  constexpr int quest = 1;
  const std::int64_t gold = hero().dwGold;
  // Sends the answer straight to the server, past the talk, with the first npc in the list.
  const auto handIn = [] {
    for (const auto& [id, role] : PlayerPool.playerList)
      if (role->pType == Role::npc) return sendMsg_9_5(quest, QT_FINISH, *role);
  };
  handIn();
  pass(0.2f);
  EXPECT_EQ(hero().dwGold, gold) << "he hasn't taken it yet";
  // The first round takes the quest. The second leaves the talk open, so that the quest is handed
  // in behind its back and the talk has to close. A further try must not pay again.
  for (int talks = 0; talks < 2; ++talks) {
    tap(firstRow);
    for (int second = 0; second < 60 && !shows(act); ++second) pass(1);
    if (talks == 0) {
      tap(act);
      pass(0.2f);
    }
  }
  handIn();
  pass(0.2f);
  EXPECT_FALSE(isOpen("MissionNPC")) << "there is nothing left to hand in";
  handIn();
  pass(0.2f);
  EXPECT_EQ(hero().dwGold, gold + mydb_questinfo_tbl[1]["任务奖励金钱数量|ngoldnum"]);
}

TEST_F(NpcTalk, AnNpcWaitsUntilThePlayerHasClosedHisBag) {
  tap(firstRow);
  // The bag opens while he is on his way. He has 30 seconds to arrive, yet the talk has to wait
  // for the bag to close.
  PushUI(UI_BagAll());
  pass(30);
  EXPECT_FALSE(isOpen("MissionNPC"));
  findScreen("BagAll")->close();
  pass(0.5f);
  EXPECT_TRUE(isOpen("MissionNPC"));
}

TEST_F(NpcTalk, AFeatureThatAQuestHasLedToOpensOverNothingThatHeReads) {
  constexpr int skills = 2;
  quest::Quests told;
  quest::Quest& quest = *told.add_quests();
  quest.set_nid(302);
  quest.add_data()->set_ntarid(skills);
  // The same quest is told twice, first under an open bag, then with the bag closed. The skills
  // may open the second time only.
  for (const bool reads : {true, false}) {
    if (reads) PushUI(UI_BagAll());
    else findScreen("BagAll")->close();
    for (const QUESTSTATUS state : {QUESTCOMPLETED, QUESTFINISH}) {
      quest.set_nactiontype(state);
      player->reply(told);
      pass(0.3f);
    }
    EXPECT_EQ(isOpen("skillMain"), !reads);
  }
}

TEST_F(NpcTalk, TheHeroGoesOnWithTheMainQuestByHimself) {
  const std::int64_t gold = hero().dwGold;
  doubleTap(automatic);
  // Each round is a minute of play, in which the hero takes and hands in quests unaided; six are
  // the limit.
  for (int minute = 0; minute < 6 && !isOpen("MainFB"); ++minute) pass(60);
  EXPECT_TRUE(isOpen("MainFB")) << "the last one asks for a stage of the story";
  EXPECT_GT(hero().dwGold, gold);
}

// The hero neither nags nor stands still: he hunts until the player or the world has something else for him.
TEST_F(NpcTalk, WhatThePlayerHasClosedStaysClosedForAWhileInWhichTheHeroHunts) {
  MissionInfo->Switch_AutoMission_MainLine();
  ASSERT_TRUE(soon(60, [] { return isOpen("MissionNPC"); }));
  tap(Tag("leave"));
  pass(10);
  EXPECT_FALSE(roadAhead()) << "the player may have something to do here";
  int opened = 0;
  // Counted second by second, as a talk that opened and closed again would escape a single look at
  // the end.
  for (int second = 0; second < 300; ++second) {
    pass(1);
    opened += isOpen("MissionNPC");
  }
  EXPECT_EQ(opened, 0);
  EXPECT_TRUE(autoFight->on);
  EXPECT_TRUE(soon(500, [] { return isOpen("MissionNPC"); })) << "the quest isn't given up for ever";
}

TEST_F(NpcTalk, WhatAQuestHasOpenedClosesForWhomGoesOnUnlessThePlayerHasTouchedIt) {
  constexpr int blacksmithsPage = 11;
  writeTable("questinfo", "编号,任务类型|byQuestType,目标类型|byQuestTargetType\n9,1,1\n");
  // The world has been entered already, so the new table has to be brought in by hand.
  addUpdates(folder);
  const auto handIn = [] {
    for (const QUESTSTATUS state : {QUESTCOMPLETED, QUESTFINISH}) {
      quest::Quests told;
      quest::Quest& quest = *told.add_quests();
      quest.set_nid(9);
      quest.set_nactiontype(state);
      quest.add_data()->set_ntarid(blacksmithsPage);
      player->reply(told);
    }
    pass(0.5f);
    EXPECT_TRUE(isWorldCovered());
  };
  constexpr const char* countdown = "秒后关闭";
  MissionInfo->goesOnByItself = true;
  handIn();
  pass(5);
  EXPECT_TRUE(reads(countdown));
  // About 16 seconds after the quest the page is gone, while the readers below are given twice as
  // long and keep it.
  pass(11);
  EXPECT_FALSE(isWorldCovered());

  // Either a touch or a turn of the wheel stops the countdown. The plus turns both lambdas into
  // plain function pointers, so that the list has one type.
  for (const auto& reader : {+[] { touch({10, 10}); }, +[] { turnWheel({600, 400}, 1); }}) {
    handIn();
    pass(5);
    reader();
    pass(30);
    EXPECT_TRUE(isWorldCovered()) << "he reads it";
    EXPECT_FALSE(reads(countdown));
    showWorld();
  }
}

TEST_F(NpcTalk, WhatThePlayerHasOpenedStaysOpen) {
  MissionInfo->Switch_AutoMission_MainLine();
  PushUI(UI_BagAll());
  pass(300);
  EXPECT_TRUE(isOpen("BagAll"));
}

TEST_F(NpcTalk, ATapThatComesTooLateForTheAnswerSendsTheHeroNowhere) {
  tap(firstRow);
  ASSERT_TRUE(soon(60, [this] { return shows(act); }));
  pass(1);
  // Kept while the button is there, since it is gone when the late taps come.
  const Vec2 place = shown(act)->screenPoint(shown(act)->centre());
  ASSERT_TRUE(soon(15, [] { return !isOpen("MissionNPC"); })) << "he is answered for";
  // A tap 0.4 seconds after the talk has closed was still meant for the button and is swallowed.
  // Half a second later the same spot is ground to walk on again.
  pass(0.4f);
  touch(place);
  EXPECT_TRUE(hero().stepList.empty());
  pass(0.5f);
  touch(place);
  EXPECT_FALSE(hero().stepList.empty());
}

struct FullBag : NpcTalk {
  // The hero hands in his main quest, but has no room for its reward.
  void isRefused() {
    MissionInfo->Switch_AutoMission_MainLine();
    ASSERT_TRUE(soon(60, [this] { return shows(act); }));
    player->on<quest::QuestOperation>([](const quest::QuestOperation&) { return Refusal::bagFull; });
    tap(act);
    pass(0.2f);
    EXPECT_TRUE(reads("请先清理背包"));
  }
  // Empties the bag alone; what the hero keeps elsewhere stays.
  static void makeRoom() {
    alter(*player, [](PracticeCharacter& character) {
      std::erase_if(character.items, [](const auto& item) { return item.second.btLocation == LocationType::BAG; });
    });
  }
};

TEST_F(FullBag, WhoMakesRoomOnHisWayToHuntIsAskedAgain) {
  isRefused();
  // Room is made while he is walking, not after he has settled down to fight as in the next test.
  ASSERT_TRUE(soon(60, [] { return bool(roadAhead()); }));
  makeRoom();
  EXPECT_TRUE(soon(300, [] { return isOpen("MissionNPC"); }));
}

TEST_F(FullBag, WhoHasNoRoomForTheRewardIsAskedAgainOnceHeHas) {
  isRefused();
  int opened = 0;
  // For two minutes the bag stays full, and the talk must not come back even for a second; he
  // fights meanwhile.
  for (int second = 0; second < 120; ++second) {
    pass(1);
    opened += isOpen("MissionNPC");
  }
  EXPECT_EQ(opened, 0);
  EXPECT_TRUE(autoFight->on);
  makeRoom();
  EXPECT_TRUE(soon(300, [] { return isOpen("MissionNPC"); }));
}

TEST_F(NpcTalk, AFlightToAQuestTakesHimNowhereElse) {
  // A flight is offered for the way that travel has just set, so a new way takes the old offer
  // with it.
  travel({.to = {1008, {20, 20}}});
  questLeadsFar();
  pass(1);
  EXPECT_TRUE(isOpen("MissionFlyTips"));
  travel({.to = {2020, {20, 20}}});  // the player has other plans
  pass(0.1f);
  EXPECT_FALSE(isOpen("MissionFlyTips"));
}

TEST_F(NpcTalk, AFlightIsOfferedOnceForEachChoiceOfAFarQuest) {
  for (const int map : {1008, 2020, 2020}) {  // the player changes his mind, and then taps twice
    travel({.to = {map, {20, 20}}});
    questLeadsFar();
    pass(0.1f);
    EXPECT_TRUE(isOpen("MissionFlyTips")) << map;
  }
  // No new travel comes before this call, so it must not leave a second offer behind the one that
  // is cancelled.
  questLeadsFar();  // for the same way
  tap("取消");
  pass(0.5f);
  EXPECT_FALSE(isOpen("MissionFlyTips"));
}

TEST_F(NpcTalk, NobodyFliesTheLastSteps) {
  const Gate gate = getAllGateByMapid(Map_GetNowMapData().MapID).front();
  // Three cells from the gate, with a goal five cells beyond the arrival in both directions. The
  // flight is offered on this map; once he has walked through the gate the rest is short, and the
  // offer goes while he walks on.
  player->takenTo(Map_GetNowMapData().MapID, {gate.SPointX, gate.SPointY - 3});
  pass(0.5f);
  const MapCell entrance = gate.arrival;
  travel({.to = {gate.DstMapID, {entrance.x + 5, entrance.y + 5}}});
  questLeadsFar();
  pass(0.1f);
  ASSERT_TRUE(isOpen("MissionFlyTips"));
  for (int tenths = 0; tenths < 50 && Map_GetNowMapData().MapID != gate.DstMapID; ++tenths) pass(0.1f);
  EXPECT_TRUE(roadAhead());
  EXPECT_FALSE(isOpen("MissionFlyTips"));
}

TEST_F(NpcTalk, WhoWaitsForAQuestSpeaksOfItUnlessHeHasSomethingToOffer) {
  constexpr int constable = 53001, druggist = 52102;
  for (const int npc : {constable, druggist}) {
    // Gives him, as under way, the table's quests against monsters that end at this npc, so each
    // of the two has something to wait for. The druggist offers his wares instead of speaking of
    // it.
    MissionInfo->quests.clear();
    for (const TableRow quest : mydb_questinfo_tbl)
      if (questTargetType(quest.key()) == firstOfMonsters && quest["结束npc|szEndNpcList"] == npc)
        MissionInfo->quests.push_back({quest.key(), QUESTDOING});
    npcTouched(PlayerPool.getNPCInScreenByID(npc));
    pass(0.7f);
    EXPECT_EQ(isOpen("MissionNPC"), npc == constable);
    EXPECT_EQ(reads("购买药品"), npc == druggist);
    // The button that merely closes the talk belongs to the constable.
    if (npc != constable) continue;
    EXPECT_EQ(text(caption), "知道了");
    tap(act);
    EXPECT_FALSE(isOpen("MissionNPC"));
  }
}

TEST_F(NpcTalk, AFlightIsOfferedOnceThePlayerHasClosedHisBag) {
  travel({.to = {2020, {20, 20}}});
  PushUI(UI_BagAll());
  questLeadsFar();
  pass(1);
  EXPECT_FALSE(isOpen("MissionFlyTips"));
  findScreen("BagAll")->close();
  pass(0.5f);
  EXPECT_TRUE(isOpen("MissionFlyTips"));
}

TEST_F(NpcTalk, TheNextNpcIsHeardAtOnce) {
  constexpr int guide = 53019, ferryman = 52105;
  const auto hear = [](int npc, const char* name) {
    // The guide's talk is still unanswered when the hero is sent to the ferryman, and it must
    // neither hold him back nor count as accepted.
    g_FindNPCandOpenPanel(npc);
    for (int second = 0; second < 60 && roadAhead(); ++second) pass(1);
    pass(0.7f);
    EXPECT_TRUE(reads(std::string(name) + "：")) << name;
  };
  MissionInfo->Switch_AutoMission_MainLine();
  hear(guide, "引导员");
  hear(ferryman, "渡口老翁");
  EXPECT_EQ(MissionInfo->quests.front().nActionType, QUESTNEW) << "he hasn't answered";
  tap(act);
  for (int second = 0; second < 30 && !isOpen("MissionNPC"); ++second) pass(1);
  EXPECT_TRUE(reads("引导员：")) << "his main quest goes on";
}

TEST_F(NpcTalk, HisMainQuestWaitsWhileHeReadsWhatAGuardOffers) {
  constexpr int guard = 52008;
  MissionInfo->Switch_AutoMission_MainLine();
  for (int second = 0; second < 60 && !isOpen("MissionNPC"); ++second) pass(1);
  // The main quest's talk is open when the player turns to the guard. From then on the hero stands
  // still until the guard's page is closed.
  PlayerPool.getNPCInScreenByID(guard)->touchevent();
  for (int second = 0; second < 10 && !isOpen("EquipEnvoy"); ++second) pass(1);
  ASSERT_TRUE(isOpen("EquipEnvoy"));
  const MapCell here = hero().logicPos;
  pass(5);
  EXPECT_EQ(hero().logicPos, here);
  CloseUI_EquipEnvoy();
  for (int second = 0; second < 30 && !isOpen("MissionNPC"); ++second) pass(1);
  EXPECT_TRUE(isOpen("MissionNPC"));
}

TEST_F(NpcTalk, ADeadHeroTakesNoQuest) {
  tap(firstRow);
  for (int second = 0; second < 60 && !isOpen("MissionNPC"); ++second) pass(1);
  ASSERT_TRUE(isOpen("MissionNPC"));
  die();
  // Long enough to tempt the talk into answering by itself, but a dead hero's quest has to stay
  // new.
  pass(12);
  EXPECT_EQ(MissionInfo->quests.front().nActionType, QUESTNEW);
}

TEST_F(NpcTalk, WhoDiesOverTheMainQuestGoesOnWithIt) {
  // On his way or already talking: which of the two depends on how far he has come.
  const auto isAtIt = [] { return roadAhead() || isOpen("MissionNPC"); };
  MissionInfo->Switch_AutoMission_MainLine();
  pass(0.5f);
  ASSERT_TRUE(isAtIt());
  die();
  pass(2);
  EXPECT_FALSE(isAtIt());
  liveAgain();
  EXPECT_TRUE(isAtIt());
  // A way of his own replaces the quest as his aim, so the second death has nothing to resume.
  travel({.to = {1006, {36, 33}}});  // the player has other plans
  pass(0.5f);
  die();
  liveAgain();
  EXPECT_FALSE(isAtIt());
}

TEST_F(NpcTalk, WhoHasBeenLedAwayFromTheMainQuestStaysWhereHeLivesAgain) {
  MissionInfo->Switch_AutoMission_MainLine();
  pass(0.1f);
  ASSERT_TRUE(roadAhead());
  // Moves the hero directly, without travel, and this too has to count as leaving the quest.
  PlayerPool.getHero()->runByAStar(36, 33);
  pass(0.5f);
  die();
  liveAgain();
  EXPECT_FALSE(roadAhead());
}

TEST_F(NpcTalk, TheMainQuestWaitsWhereNoWayLeadsBack) {
  constexpr int instance = 1202, illusionFloor = 1211, mainCity = 1006;
  MissionInfo->goesOnByItself = true;
  quest::Quests told;
  quest::Quest& first = *told.add_quests();
  first.set_nid(1);
  for (const int map : {instance, illusionFloor}) {
    enterMap(map, {10, 10});
    arrive();
    setAutoFight(true);
    // first points into told, so each reply carries the new state. Under way or completed, the
    // quest must not draw him out of the fight on these maps; back in the city he sets out.
    first.set_nactiontype(map == instance ? QUESTDOING : QUESTCOMPLETED);
    player->reply(told);
    pass(2);
    EXPECT_TRUE(g_getPlayerFightStatu()) << map;
  }
  enterMap(mainCity, {32, 33});
  pass(1);
  EXPECT_TRUE(roadAhead());
}

TEST_F(NpcTalk, WhoeverSpeaksIsLeftBehindOnAnotherMap) {
  constexpr int city = 1006, field = 1005;
  for (const char* talk : {"MissionNPC", "RingTalk", "LoopMissionMulti", "MoLongLing_MissionReward", "TownsmanTalk"}) {
    PushUI(findScreen(talk)->openSample());
    pass(0.1f);
    ASSERT_TRUE(isOpen(talk)) << talk;
    enterMap(field, {17, 14});
    pass(0.1f);
    EXPECT_FALSE(isOpen(talk)) << talk;
    // Back to the city for the next talk, and after the last one for the guard's page below.
    enterMap(city, {32, 33});
  }
  PushUI(UI_EquipEnvoy(firstGate));
  pass(0.1f);
  EXPECT_TRUE(isOpen("EquipEnvoy"));
  enterMap(field, {17, 14});
  pass(0.1f);
  EXPECT_FALSE(isOpen("EquipEnvoy"));
}

// The table may have no text of its own for the end of a quest.
TEST_F(NpcTalk, WhoIsTalkedToSaysWhatHisQuestTells) {
  RoleRef<Role> npc;
  for (const auto& [id, role] : PlayerPool.playerList)
    if (role->pType == Role::npc) npc = role;
  // The middle that the three rows share: the opening words and the npc at whom the quest ends.
  // Row 1 has closing words of its own, while 0 in row 2 and nothing in row 3 both fall back to
  // the opening ones.
  const std::string begin = ",1,6,听说过那口剑吗," + std::to_string(npc->crettypeid) + ",";
  writeTable("questinfo",
             "编号,任务类型|byQuestType,目标类型|byQuestTargetType,开始npc描述|szBeginNpccontent,结束npc|szEndNpcList,"
             "结束npc描述|szEndNpccontent\n"
             "1" +
                 begin + "就是它\n2" + begin + "0\n3" + begin + "\n");
  addUpdates(folder);
  for (const auto& [quest, words] : {std::pair(1, "就是它"), {2, "听说过那口剑吗"}, {3, "听说过那口剑吗"}}) {
    MissionInfo->quests.assign(1, {quest, QUESTDOING});
    npcTouched(npc);
    EXPECT_TRUE(reads(words)) << quest;
    findScreen("MissionNPC")->close();
  }
}

}  // namespace
