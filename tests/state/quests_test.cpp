/*
 * Checks how the quest records follow the server's messages and what the hero then does about
 * them, by himself or at the player's tap. Records enters the practice world and empties the quest
 * list. Messages go in through player->reply, and time has to pass before the client acts on them.
 * What he is doing is read from roadAhead, the errand, the quarry of autoFight and the open
 * screens. He goes on without a tap only while goesOnByItself is set, which some tests do directly
 * and others through Switch_AutoMission_MainLine.
 */
#include "state/quests.h"

#include "base/text.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/fight.pb.h"
#include "proto/logic.pb.h"
#include "proto/quests.pb.h"
#include "proto/team.pb.h"
#include "screens/shop.h"
#include "screens/world.h"
#include "state/bosses.h"
#include "state/daily_times.h"
#include "state/death.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/session.h"
#include "state/team.h"
#include "state/travel.h"
#include "world/world.h"

namespace {

using testing::ElementsAre;

struct Records : Client {
  Records() {
    enterPracticeWorld();
    // The practice world may bring quests of its own, which would mix with those that a test
    // tells.
    MissionInfo->quests.clear();
  }
  void tellQuests(std::initializer_list<std::pair<int, int>> changes) {
    quest::Quests told;
    for (const auto& [id, state] : changes) {
      quest::Quest& quest = *told.add_quests();
      quest.set_nid(id);
      quest.set_nactiontype(state);
    }
    player->reply(told);
    // Lets the client handle the message, so callers can check the records at once. tellTarget
    // doesn't do this, and its callers let time pass themselves.
    pass(0.1f);
  }
  void tellTarget(int id, int target) {  // a quest that takes long
    quest::Quests told;
    quest::Quest& quest = *told.add_quests();
    quest.set_nid(id);
    quest.set_nactiontype(QUESTDOING);
    quest.add_data()->set_ntarid(target);
    // High enough that no hunt in these tests fulfils the quest by accident.
    quest.mutable_data(0)->set_ntarcount(1000);
    player->reply(told);
  }
  // Keeps the order of GetAllMissionData, since the tests check the order as well as the contents.
  static std::vector<int> ids() {
    std::vector<int> ids;
    for (const QuestRecord& quest : MissionInfo->GetAllMissionData()) ids.push_back(quest.nID);
    return ids;
  }
};

TEST_F(Records, QuestsChangeOneByOne) {
  // Quest 2 leads although it is only offered. Of the other two, 103 has begun and so precedes
  // 102, which was told first.
  tellQuests({{102, QUESTNEW}, {103, QUESTDOING}, {2, QUESTNEW}});
  EXPECT_THAT(ids(), ElementsAre(2, 103, 102)) << "what he has begun comes before what is merely offered";
  // A completed quest stays in the list until it is handed in, and only QUESTFINISH removes it.
  tellQuests({{102, QUESTCOMPLETED}, {103, QUESTFINISH}});
  EXPECT_THAT(ids(), ElementsAre(2, 102));
  EXPECT_EQ(MissionInfo->GetDataByMissionID(102)->nActionType, QUESTCOMPLETED);
  EXPECT_EQ(MissionInfo->GetDataByMissionID(103), nullptr);

  // An unknown quest and the state 0 are each reported as a problem and change nothing: 777777
  // isn't added and quest 2 stays. The valid change in the same message still counts.
  tellQuests({{777777, QUESTNEW}, {2, 0}, {1, QUESTNEW}});
  EXPECT_EQ(std::exchange(problems, {}).size(), 2u);
  EXPECT_THAT(ids(), ElementsAre(2, 1, 102));
}

TEST_F(Records, HeGoesOnWithTheNextMainQuestWhicheverIsToldFirst) {
  constexpr int ferryman = 52105;  // the NPC who offers quest 5
  tellQuests({{1, QUESTCOMPLETED}});
  MissionInfo->goesOnByItself = true;
  // The next quest is offered while the previous one is still open. He must remember it and set
  // out once quest 1 is finished.
  tellQuests({{5, QUESTNEW}});
  pass(1);
  tellQuests({{1, QUESTFINISH}});
  soon(30, [&] { return roadAhead() && roadAhead()->npcId == ferryman; });
  ASSERT_TRUE(roadAhead());
  EXPECT_EQ(roadAhead()->npcId, ferryman);
}

TEST_F(Records, HavingComeToHisNextQuestHeDoesNotSetOutAgain) {
  tellQuests({{1, QUESTCOMPLETED}});
  MissionInfo->goesOnByItself = true;
  travel({.to = {1006, {36, 33}}});
  tellQuests({{1, QUESTFINISH}});  // the hero only continues after his arrival
  // Ends the journey here, so that quest 5 is offered to a hero who has already arrived.
  PlayerPool.getHero()->stopRun();
  tellQuests({{5, QUESTNEW}});
  soon(30, [&] { return isOpen("MissionNPC"); });
  ASSERT_TRUE(isOpen("MissionNPC"));
  // The quest is still only offered after the dialog closes. That alone must not make him start
  // for the same NPC again.
  findScreen("MissionNPC")->close();
  pass(1);
  EXPECT_FALSE(isOpen("MissionNPC"));
}

TEST_F(Records, HeHearsOutWhomThePlayerHasSentHimTo) {
  tellQuests({{1, QUESTNEW}, {102, QUESTNEW}});
  MissionInfo->goesOnByItself = true;
  travel({.to = {1006, {36, 33}}});
  tellQuests({{1, QUESTCOMPLETED}});  // without the player's order, he would continue with this quest now
  MissionInfo->OperateFunctionByMissionID(102);
  soon(30, [&] { return isOpen("MissionNPC"); });
  ASSERT_TRUE(isOpen("MissionNPC"));
  // While the dialog that the player sent him to is open, he stays, although quest 1 is waiting to
  // be handed in. He leaves only after it closes.
  pass(2);
  EXPECT_FALSE(roadAhead());
  findScreen("MissionNPC")->close();
  pass(0.6f);
  EXPECT_TRUE(roadAhead());
}

TEST_F(Records, WhoDiesOverHisPreyHuntsItAgainWhicheverIsToldFirst) {
  constexpr int wolf = 10041;
  // Makes quest 1 a hunt. addUpdates then has the running client take up the changed table.
  writeTable("questinfo", "编号,任务类型|byQuestType,目标类型|byQuestTargetType\n1,1,2\n");
  addUpdates(folder);
  tellTarget(1, wolf);
  const Place place = placeOfMonster(wolf);
  enterMap(place.mapId, place.cell);
  arrive();
  MissionInfo->Switch_AutoMission_MainLine();
  pass(0.5f);
  // The record with 0 health and the message of the death may come in either order. In the first
  // round the record comes before the death and again after it, in the second only after.
  for (const bool recordFirst : {true, false}) {
    ASSERT_EQ(autoFight->quarry, wolf);
    player->hero.set_nnowhp(0);
    if (recordFirst) player->reply(player->hero);
    player->reply(fight::HeroDies());
    pass(0.1f);
    player->reply(player->hero);
    pass(1);
    SendMsg_7_9(ReviveAt::town);
    pass(0.2f);
    // Revived in town, he has no prey at first. He has to find his way back by himself, which may
    // take up to two minutes.
    EXPECT_EQ(autoFight->quarry, 0);
    for (int second = 0; second < 120 && !autoFight->quarry; ++second) pass(1);
    EXPECT_EQ(autoFight->quarry, wolf) << recordFirst;
  }
}

TEST_F(Records, HeHuntsWhereHeCanAlsoIfNoWayLeadsToWhoeverAskedForIt) {
  // The quest ends with an NPC on the ridge, whom he can't reach on foot from here. That must not
  // keep him from the wolves, which he can reach.
  constexpr int wolf = 10041, onTheRidge = 52003;
  writeTable("questinfo", "编号,任务类型|byQuestType,目标类型|byQuestTargetType,结束npc|szEndNpcList\n1,1,2," +
                              std::to_string(onTheRidge) + "\n");
  addUpdates(folder);
  MissionInfo->goesOnByItself = true;
  tellTarget(1, wolf);
  pass(1);
  ASSERT_TRUE(roadAhead());
  EXPECT_EQ(roadAhead()->to.mapId, placeOfMonster(wolf).mapId);
}

TEST_F(Records, WhatHeHasFulfilledOnHisWayHeHandsIn) {
  constexpr int growing = 1, ferryman = 52105;
  writeTable("questinfo", "编号,任务类型|byQuestType,目标类型|byQuestTargetType,结束npc|szEndNpcList\n1,1,1," +
                              std::to_string(ferryman) + "\n");
  addUpdates(folder);
  tellQuests({{growing, QUESTDOING}});
  (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING] = {1, 1};  // no flights are left, so he walks
  MissionInfo->Switch_AutoMission_MainLine();
  pass(1);
  ASSERT_TRUE(roadAhead());
  // A road with NPC 0 leads to a place rather than to a person.
  EXPECT_EQ(roadAhead()->npcId, 0) << "to where he grows";
  tellQuests({{growing, QUESTCOMPLETED}});
  // He may reach the ferryman between two checks, so an open dialog counts as much as a road to
  // him.
  const auto isBackWithHim = [] { return isOpen("MissionNPC") || (roadAhead() && roadAhead()->npcId == ferryman); };
  for (int second = 0; second < 200 && !isBackWithHim(); ++second) pass(1);
  EXPECT_TRUE(isBackWithHim());
}

TEST_F(Records, TheStagesOfHisMainQuestOpenOverNothingThatThePlayerReads) {
  constexpr int stageQuest = 7, stage = 1033;
  PushUI(UI_payMain());
  MissionInfo->goesOnByItself = true;
  tellTarget(stageQuest, stage);
  pass(1);
  // The stage screen waits as long as the player has another one open, and comes by itself once
  // that is closed.
  EXPECT_FALSE(isOpen("MainFB"));
  findScreen("payMain")->close();
  pass(1);
  EXPECT_TRUE(isOpen("MainFB"));
}

TEST_F(Records, TheStagesOfHisMainQuestOpenOverNoHuntThatThePlayerHasOrdered) {
  constexpr int stageQuest = 7, stage = 1033;
  // Keeps the stage screen from opening before the hunt is ordered.
  PushUI(UI_payMain());
  MissionInfo->goesOnByItself = true;
  tellTarget(stageQuest, stage);
  pass(1);
  goHunting();
  // Fighting with no road left means that he has arrived and the hunt is on. Only then do the ten
  // seconds below prove anything.
  ASSERT_TRUE(soon(60, [] { return autoFight->on && !roadAhead(); }));
  pass(10);
  EXPECT_FALSE(isOpen("MainFB"));
  setAutoFight(false);
  pass(1);
  EXPECT_TRUE(isOpen("MainFB"));
}

TEST_F(Records, HeTakesWhatHisFoesHaveLeftBeforeHeGoesOn) {
  constexpr int wolf = 10041, next = 10042;
  writeTable("questinfo", "编号,任务类型|byQuestType,目标类型|byQuestTargetType,结束npc|szEndNpcList\n1,1,2,52105\n");
  addUpdates(folder);
  int id = 90000;
  // There are two ways to go on: to the quest's next target, or back to the NPC with a completed
  // quest. Either way the loot comes first.
  for (const QUESTSTATUS status : {QUESTDOING, QUESTCOMPLETED}) {
    SCOPED_TRACE(status);
    player->takenTo(placeOfMonster(wolf).mapId, placeOfMonster(wolf).cell);
    pass(2);
    MissionInfo->quests = {{1, QUESTDOING, {{wolf, 0, 1}}}};
    MissionInfo->OperateFunctionByMissionID(1);
    MissionInfo->goesOnByItself = true;
    ASSERT_TRUE(soon(10, [] { return autoFight->quarry == wolf; }));
    const MapCell here = PlayerPool.getHero()->logicPos, there{here.x + 4, here.y};
    // Each round needs an id of its own, so the loot of the first isn't taken for that of the
    // second.
    Role& loot = roleAppears(++id);
    loot.pType = Role::loot;
    loot.standAt(there);
    // The wolf is done with 1 of 1. The comparison gives the next target a count of 1 while the
    // quest is running and of 0 when it is completed.
    MissionInfo->quests = {{1, status, {{wolf, 1, 1}, {next, 0, status == QUESTDOING}}}};
    bool isTaken = false;
    ASSERT_TRUE(soon(20, [&] {
      // He stands on the loot's cell only for a moment, so each check adds to what was seen
      // before.
      isTaken |= PlayerPool.getHero()->logicPos == there;
      return roadAhead() || autoFight->quarry == next;
    }));
    EXPECT_TRUE(isTaken);
    halt();
  }
}

TEST_F(Records, HeHuntsWhileNobodyChoosesTheStageOfHisMainQuest) {
  constexpr int stageQuest = 7, stage = 1033;
  tellTarget(stageQuest, stage);
  MissionInfo->goesOnByItself = true;
  ASSERT_TRUE(soon(5, [] { return isOpen("MainFB"); }));
  // With nobody choosing, the screen closes by itself. In the 300 seconds below it must not come
  // back, and he hunts instead.
  ASSERT_TRUE(soon(20, [] { return !isOpen("MainFB"); })) << "nobody is there";
  int opened = 0;
  for (int second = 0; second < 300; ++second) {
    pass(1);
    opened += isOpen("MainFB");
  }
  EXPECT_EQ(opened, 0);
  EXPECT_TRUE(autoFight->on);
  MissionInfo->OperateFunctionByMissionID(stageQuest);
  // Longer than an unattended screen stayed open above, so this one is seen to be treated
  // differently.
  pass(20);
  EXPECT_TRUE(isOpen("MainFB")) << "the player has opened it himself";
}

TEST_F(Records, AQuestFliesHimFarByItselfButLeavesThePlayerAThirdOfHisFlights) {
  constexpr int ofAFarNpc = 348, farNpc = 53006;
  RightTimes& flights = (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING];
  MissionInfo->goesOnByItself = true;
  tellQuests({{ofAFarNpc, QUESTNEW}});
  struct {
    int left, ofAll;
    // A third of 10 flights is 3.3. Flying by himself with 4 left would leave 3, too few, but with
    // 5 left it leaves 4. A tap by the player may use up the last one.
    bool taps, isOffered;
  } const cases[] = {{0, 10, true, false}, {1, 10, true, true}, {4, 10, false, false}, {5, 10, false, true}};
  for (const auto& [left, ofAll, taps, isOffered] : cases) {
    // The first number is the flights used, the second the limit: 4 left of 10 are {6, 10}.
    flights = {ofAll - left, ofAll};
    halt();
    pass(0.5f);
    if (taps) MissionInfo->OperateFunctionByMissionID(ofAFarNpc);
    else MissionInfo->RefreshAutoMission();
    pass(1);
    ASSERT_TRUE(roadAhead());
    EXPECT_EQ(reads("自动小飞鞋"), isOffered) << left << (taps ? " for his tap" : "");
  }
  // The last case has offered a flight, and nobody declines it, so he ends up on the NPC's map.
  pass(12);
  EXPECT_EQ(Map_GetNowMapData().MapID, placeOfNpc(farNpc).mapId);
}

TEST_F(Records, OnHisWayToAStageHeIsLedToTheFirstThatHeLacks) {
  MissionInfo->goesOnByItself = true;
  InstanceInfo->nHard.clear();
  for (const int stage : {1011, 1012, 1013}) {
    tellTarget(7, stage);
    pass(0.1f);
    EXPECT_EQ(MissionInfo->stageOnHisWay(), stage);
    // The entry counts even with the value 0: for the next target, 1012, the answer is 1012 and no
    // longer 1011.
    InstanceInfo->nHard[stage] = 0;
  }
}

TEST_F(Records, WhoseLineBreaksOverHisMainQuestGoesOnOnceHeIsBack) {
  const auto breakOff = [] {
    stopConnection();
    connectionLost();
    // The question about reconnecting has to be gone and the main panel back before he can be
    // expected to go on.
    soon(10, [&] { return !isOpen("CkeckAgain") && isOpen("LeftPanel"); });
    pass(1);
  };
  tellQuests({{5, QUESTNEW}});
  EXPECT_TRUE(MissionInfo->Switch_AutoMission_MainLine());
  breakOff();
  EXPECT_TRUE(MissionInfo->goesOnByItself);
  EXPECT_TRUE(roadAhead() || isOpen("MissionNPC"));

  {
    constexpr int huntingGround = 1007;
    // Lives only as long as this block, so the boss map follows this one reconnection and not the
    // later one.
    const Listening onItsBossMap = worldEntered.listen([] {
      enterMap(huntingGround, {20, 20});
      logic::OnBossMap boss;
      boss.set_kind(fieldBoss);
      player->reply(boss);
    });
    breakOff();
    EXPECT_TRUE(isOpen("BossWayOut"));
    EXPECT_TRUE(roadAhead()) << "he goes on: that its boss has a panel there doesn't hold him";
  }

  MissionInfo->OperateFunctionByMissionID(MissionInfo->quests.front().nID);
  // Replaces the errand of the tap above. After the reconnection that errand must not come back,
  // though goesOnByItself stays set.
  travel({.to = {1006, {36, 33}}});  // the player has other plans
  pass(0.6f);
  breakOff();
  EXPECT_TRUE(MissionInfo->goesOnByItself) << "for when he has done that";
  EXPECT_FALSE(*errand || isOpen("MissionNPC"));
}

TEST_F(Records, HeGoesOnOnceAnErrandOfThePlayersOwnIsOver) {
  tellQuests({{5, QUESTNEW}});
  MissionInfo->Switch_AutoMission_MainLine();
  pass(0.5f);
  ASSERT_TRUE(roadAhead());
  halt();
  const MapCell here = PlayerPool.getHero()->logicPos;
  // A walk of three cells stands for the player taking over. Eight seconds later the hero still
  // waits, and after twenty in all he has gone back to his quest.
  PlayerPool.getHero()->runByAStar(here.x + 3, here.y);
  pass(8);
  EXPECT_FALSE(roadAhead() || isOpen("MissionNPC")) << "he may have come for something";
  pass(12);
  EXPECT_TRUE(roadAhead() || isOpen("MissionNPC"));
}

TEST_F(Records, HeGoesOnOnceHeHasBeatenTheBossThatHeWasSentTo) {
  constexpr int boss = 30301, level = 90;
  // Makes him strong enough to beat the boss within the two minutes below.
  alter(*player, [](PracticeCharacter& character) { character.level = level; });
  tellQuests({{5, QUESTNEW}});
  MissionInfo->Switch_AutoMission_MainLine();
  pass(0.5f);
  travel({.to = placeOfMonster(boss), .arrive = fightHere, .flight = placeOfMonster(boss)});
  int slain = 0;
  const Listening counting = player->slays.listen([&](int monster) { slain += monster == boss; });
  for (int second = 0; second < 120 && !slain; ++second) {
    // A road together with a quest's errand would mean that he is leaving the boss for his quest.
    EXPECT_FALSE(roadAhead() && *errand) << "he fights";
    pass(1);
  }
  ASSERT_TRUE(slain);
  for (int second = 0; second < 40 && !*errand; ++second) pass(1);
  // The errand holds the id of the quest that he is on.
  EXPECT_EQ(*errand, 5);
}

TEST_F(Records, HeSaysWhenThereIsNoMainQuest) {
  EXPECT_FALSE(MissionInfo->Switch_AutoMission_MainLine());
  EXPECT_TRUE(reads("主线任务已全部完成"));
  MissionInfo->goesOnByItself = true;  // as if this had been on when the last quest was completed
  pass(20);
  // With no main quest left, the switch turns itself off instead of trying forever.
  EXPECT_FALSE(MissionInfo->goesOnByItself);
}

TEST_F(Records, WhoTapsARingThatHeIsJustTakingSetsOutForItsMonsters) {
  // Held by reference, so the checks below see the status after the server's answer.
  const LoopRecord& ring = MissionInfo->LoopDataList;
  ASSERT_EQ(ring.bStatus, 0);
  ASSERT_TRUE(ring.nID);
  send_msg_9_22(0, Role(), 1);
  // The tap comes before the answer to the request above, while the status is still 0. He must set
  // out for the monsters, not for the NPC who gives the ring.
  MissionInfo->OperateFunctionByMissionID(loopMissionRow(ring.nID));
  pass(1);
  ASSERT_EQ(ring.bStatus, 1);
  ASSERT_TRUE(roadAhead());
  EXPECT_EQ(roadAhead()->to.mapId, placeOfMonster(ring.dwMonsterID).mapId);
  EXPECT_EQ(roadAhead()->npcId, 0);
}

TEST_F(Records, HeStaysWhereNobodyKnowsWhatHeIsToHunt) {
  constexpr int bounty = 201, ofAnInstance = 805101;
  // The first monster is found only in an instance, the second nowhere. In both cases he takes no
  // step, and a single problem names the monster's number.
  for (const int monster : {ofAnInstance, 99'999'999}) {
    MissionInfo->quests = {{bounty, QUESTDOING, {{monster, 0, 3}}}};
    MissionInfo->OperateFunctionByMissionID(bounty);
    pass(0.2f);
    EXPECT_TRUE(PlayerPool.getHero()->stepList.empty()) << monster;
    EXPECT_THAT(std::exchange(problems, {}), ElementsAre(testing::HasSubstr(std::to_string(monster))));
  }
}

TEST_F(Records, ATeamHasItsMembersAndNoFreePlaces) {
  team::Team told;
  // Two of these four are free places: the one with an empty name and the one named
  // stSingleMemberInfo. They must not be counted as members.
  for (const char* name : {"小桥流水", "stSingleMemberInfo", "云中鹤", ""}) {
    team::Member& member = *told.add_members();
    member.set_name(utf2asc(name));
    member.set_master(std::string(name) == "云中鹤");
    member.set_lev(80);
  }
  player->reply(told);
  pass(0.1f);
  EXPECT_EQ(TeamInfo->data.members.size(), 2u);
  // The team is called after the member marked as its master, though he is third in the message.
  EXPECT_EQ(TeamInfo->name, "云中鹤");
  EXPECT_EQ(TeamInfo->nowMemberData("小桥流水")->lev, 80);
  EXPECT_EQ(TeamInfo->nowMemberData(""), nullptr);
}

}  // namespace
