// The stages of the story.
#include "adventure.h"
#include "base/text.h"
#include "player.h"
#include "proto/dungeons.pb.h"
#include "proto/login.pb.h"
#include "screens/bag.h"
#include "screens/chat.h"
#include "screens/dungeons.h"
#include "slow_line.h"
#include "state/daily_times.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/quests.h"
#include "state/skills.h"
#include "state/travel.h"
#include "test_server.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Plays the stages of the story and the elite ones from the chapter page through the fight to the
// result and back to the city. The Story tests start inside the practice world; OperatorsStages
// write their own tables before they enter it, and Return tells the server's messages itself in
// several orders. They share InstanceInfo, with the current stage and the difficulties cleared,
// and MissionInfo, with the quests that pull the hero onward. Where an open panel has to follow a
// value written directly, heroChanged, missionsChanged or the like announces it.
constexpr int mainCity = 1006, bambooPath = 2001;

// OnSlowLine comes first because bases are built in the order they are named: the slow line is in
// place before Adventure's constructor enters the practice world.
class Story : OnSlowLine, public Adventure {
 protected:
  // Looks for a label whose text is exactly these words and taps the screen where its middle lies.
  // Only the point is passed on, so the label itself needn't take touches. A missing label ends
  // this helper but not the test.
  void tapWords(std::string_view words) {
    const NodeRef label = findWords(words, stage());
    ASSERT_TRUE(label) << words;
    const Vec2 middle = label->screenPoint(label->centre());
    tapAt(middle);
  }

 private:
  // Walks the tree depth first, a node before its children, so of several labels with the same
  // text the first in that order is found. An empty reference means that none has it.
  static NodeRef findWords(std::string_view words, Node& below) {
    if (const auto* label = dynamic_cast<Label*>(&below); label && label->text() == words) return below;
    for (const Held<Node>& child : below.children())
      if (const NodeRef found = findWords(words, *child)) return found;
    return {};
  }
};

TEST_F(Story, LeadsFromTheChaptersThroughAFightToTheNextStage) {
  PushUI(UI_MainFB());
  tapWords("断桥伏击");
  ASSERT_TRUE(isOpen("SubFB"));
  EXPECT_FALSE(isOpen("MainFB"));
  const int stamina = PlayerPool.getHero()->nBodyNum;
  tapWords("挑战");
  pass(2.5f);
  ASSERT_EQ(Map_GetNowMapData().MapID, bambooPath);
  EXPECT_LT(PlayerPool.getHero()->nBodyNum, stamina);
  EXPECT_TRUE(isOpen("FBInside"));
  EXPECT_TRUE(reads("第1/3波"));
  // Left open at the last digit, as some seconds are already gone: anything from 00:04:50 to
  // 00:04:59 fits.
  EXPECT_TRUE(reads("00:04:5"));

  const int stage = InstanceInfo->getCurFBOnlyID()->onlyId;
  const int cleared = InstanceInfo->clearedDifficulty(stage);
  ASSERT_TRUE(soon(200, [] { return isOpen("FB_Success"); })) << "he fights his way along the waypoints by himself";
  EXPECT_GT(InstanceInfo->clearedDifficulty(stage), cleared);
  EXPECT_TRUE(reads("秒后自动传送至下一场景"));

  // The quest wants the very stage he goes on to. It must neither shut the chat nor open the
  // chapters while he is inside, and opens MainFB once he is out.
  MissionInfo->quests = {{.nID = 7, .nActionType = QUESTDOING, .Data = {{.nTarID = Instances::getNextStageOnlyID(stage)}}}};
  MissionInfo->goesOnByItself = true;
  PushUI(UI_ChatManager());
  ASSERT_TRUE(soon(6, [] { return !isOpen("FB_Success"); }));
  pass(2);
  EXPECT_TRUE(isOpen("ChatManager")) << "he may be typing";
  findScreen("ChatManager")->close();
  EXPECT_EQ(InstanceInfo->getCurFBOnlyID()->onlyId, Instances::getNextStageOnlyID(stage));
  EXPECT_TRUE(isOpen("FBInside"));
  EXPECT_FALSE(isOpen("MainFB")) << "his main quest waits until he is out";

  PushUI(UI_CG_DLG("神秘剑客", "少侠留步。", "jianke.png"));
  tapWords("退出副本");
  EXPECT_EQ(Map_GetNowMapData().MapID, bambooPath) << "he is asked first";
  tapWords("确定");
  pass(1);
  EXPECT_EQ(Map_GetNowMapData().MapID, mainCity);
  EXPECT_FALSE(isOpen("CG_DLG")) << "nobody speaks to him any more";
  EXPECT_FALSE(isOpen("FBInside"));
  EXPECT_FALSE(g_getPlayerFightStatu());
  EXPECT_TRUE(soon(2, [] { return isOpen("MainFB"); }));
}

TEST_F(Story, HisMainQuestHasHimBackFromTheStageThatItHasAskedFor) {
  constexpr const char *leaves = "秒后自动离开场景", *goesOn = "秒后自动传送至下一场景";
  const int won = Instances::getOnlyIndex(1, storyLine, 2, 1);
  // Replaces the quests by a single one that asks for the stage, and announces it so that the open
  // result chooses its words again.
  const auto ask = [](int stage) {
    MissionInfo->quests = {{.nID = 7, .nActionType = QUESTDOING, .Data = {{.nTarID = stage}}}};
    missionsChanged();
  };
  SendMsg_2_91(won);
  pass(3);
  MissionInfo->goesOnByItself = true;
  // The result leads out only if the quest goes on by itself and has asked for this very stage.
  // One condition is changed at a time: another stage as target, or a hero who came for himself,
  // turns the words to going on.
  ask(won);
  PushUI(findScreen("FB_Success")->openSample());
  EXPECT_TRUE(reads(leaves));
  EXPECT_TRUE(shows(Tag("go on"))) << "the player may";
  ask(Instances::getNextStageOnlyID(won));
  EXPECT_TRUE(reads(goesOn)) << "there is one more on the way to what it wants";
  ask(won);
  MissionInfo->goesOnByItself = false;
  missionsChanged();
  EXPECT_TRUE(reads(goesOn)) << "the player has come for himself";
  ask(won);
  MissionInfo->goesOnByItself = true;
  missionsChanged();
  pass(7);
  EXPECT_EQ(Map_GetNowMapData().MapID, mainCity);
}

TEST_F(Story, WhoHasWonOrLostIsntAskedAnyMoreWhetherHeLeaves) {
  SendMsg_2_91(Instances::getOnlyIndex(1, storyLine, 2, 1));
  pass(3);
  for (const char* result : {"FB_Success", "FB_Failed"}) {
    tap(Tag("leave"));
    ASSERT_TRUE(reads("退出副本将无法获得任何道具和奖励"));
    // The result opens while he is being asked whether he leaves and must take that question away,
    // after a defeat as after a victory.
    PushUI(findScreen(result)->openSample());
    EXPECT_FALSE(reads("退出副本将无法获得任何道具和奖励")) << result;
    findScreen(result)->close();
  }
}

TEST_F(Story, TellsABeginnerWhenItsFirstChapterOpens) {
  PlayerPool.getHero()->dwLevel = 20;
  PushUI(UI_MainFB());
  EXPECT_TRUE(reads("达到30级后"));
  EXPECT_TRUE(reads("竹林寻踪")) << "the chapters have their names";
  // The limit itself is enough: at 30 the chapter is open. The level is written directly, so
  // heroChanged has to tell the open page.
  PlayerPool.getHero()->dwLevel = 30;
  heroChanged();
  EXPECT_FALSE(reads("达到30级后"));
  EXPECT_TRUE(reads("林间迷雾"));
}

TEST_F(Story, NoPageCoversTheStageThatHeHasChosen) {
  constexpr int elite = 3;
  // Stage 2 comes three times, twice in a row without delay and once with a line that is 6 seconds
  // slow. Since the map stays the same, no change of map can close the pages instead.
  const std::pair<int, float> cases[] = {{1, 0}, {2, 0}, {2, 0}, {2, 6}, {elite, 0}};  // on the same map
  for (const auto& [stage, delay] : cases) {
    SlowLine::seconds = delay;
    PushUI(UI_BagAll());
    PushUI(UI_SubFB(1, 1, stage));
    if (stage == elite) tap(Tag("elite"));
    tap(Tag("challenge"));
    pass(delay + 1);
    EXPECT_EQ(Map_GetNowMapData().MapID, bambooPath);
    for (const char* page : {"BagAll", "SubFB", "EliteFB"}) EXPECT_FALSE(isOpen(page)) << page;
  }
}

TEST_F(Story, SaysHowManySweepsOneTapRuns) {
  int& stamina = PlayerPool.getHero()->nBodyNum;
  PushUI(UI_SubFB(1, 2));
  // A sweep takes 6 stamina and one tap runs 10 at most: 120 would pay for 20 but says 10, 59
  // gives 9, and 5 gives none, so the number goes and the button is dead.
  struct {
    int stamina;
    const char* says;
  } const cases[] = {{120, "扫荡10次"}, {59, "扫荡9次"}, {6, "扫荡1次"}, {5, "扫荡"}};
  for (const auto& [has, says] : cases) {
    stamina = has;
    heroChanged();
    EXPECT_EQ(text(Tag("sweep text")), says);
    EXPECT_EQ(shown(Tag("sweep"))->touchable(), has >= 6);
  }
  // The server counts with its own stamina, so both sides get the 20. Three sweeps take 18 and
  // leave 2.
  player->character.stamina = stamina = 20;
  heroChanged();
  tap(Tag("sweep"));
  pass(0.3f);
  EXPECT_EQ(stamina, 2) << "three of them";
}

TEST_F(Story, SaysWhatAnEliteStageWaitsFor) {
  const auto why = [] {
    EXPECT_FALSE(InstanceInfo->getbOpenStage(1, eliteLine, 1, 1, 0, true));
    pass(0.2f);
  };
  InstanceInfo->nHard.clear();
  why();
  EXPECT_TRUE(reads("请先通关林间迷雾"));
  // An entry of 0 means that the lowest difficulty is cleared; a stage not cleared has no entry.
  // With the whole chapter cleared, the level is what still holds him back.
  for (const int stage : Instances::stages(1, storyLine, 101)) InstanceInfo->nHard[stage] = 0;
  PlayerPool.getHero()->dwLevel = 1;
  why();
  EXPECT_TRUE(reads("需要达到"));
}

TEST_F(Story, AsksTheLastPriceForEveryPurchaseBeyondIt) {
  // The purchases made are one more than the table has rows: with 10 rows, 11 are made and the
  // twelfth must cost what row 10 says.
  const int most = static_cast<int>(mydb_buynumcost_tbl.size());
  const TableRow last = mydb_buynumcost_tbl[most];
  (*VIP_RightTimes)[VIP_RIGHT::VR_HERO_BUYTIME] = {most + 1, most + 5};
  PushUI(UI_EliteFB(1));
  tap(Tag("buy"));
  EXPECT_TRUE(reads(last["英雄副本购买价格"] + "元宝"));
}

TEST_F(Story, IsReadWithoutTheStagesWhoseChapterIsMistyped) {
  write("tables/pinsinfo.csv", StringReplace(*readFile("tables/pinsinfo.csv"), ",104,", ",1O4,"));
  addUpdates(folder);
  PushUI(UI_MainFB());
  EXPECT_TRUE(reads("断桥伏击"));
  problems.clear();  // the log names the cell
}

TEST_F(Story, FallsBackOnTheFirstChapter) {
  PlayerPool.getHero()->dwLevel = 35;
  PushUI(UI_MainFB(3));
  EXPECT_TRUE(reads("林间迷雾"));
}

TEST_F(Story, KnowsTheWaveThatWasToldBeforeItsPanelOpened) {
  constexpr int goldDungeon = 2004;
  const auto waveComes = [](int number, int of) {
    dungeons::stPInsPlayerWaveNotice wave;
    wave.set_waveid(number);
    wave.set_maxwave(of);
    player->reply(wave);
  };
  const auto enters = [](int stage) {
    dungeons::InStage inside;
    inside.set_onlyid(stage);
    player->reply(inside);
    pass(0.2f);
  };
  enterMap(goldDungeon, {11, 25});
  waveComes(7, 20);
  pass(5);
  enterMap(bambooPath, {11, 25});
  enters(1012);
  EXPECT_FALSE(reads("第7/20波")) << "that was elsewhere";
  waveComes(3, 3);
  EXPECT_TRUE(soon(1, [] { return reads("第3/3波"); }));

  dungeons::StageEnds won;
  won.set_won(true);
  player->reply(won);
  pass(0.2f);
  enterMap(bambooPath, {11, 25});
  // Here the wave comes after the map and before the stage, while there is no panel yet to show
  // it. It must be kept for the panel, unlike the wave told on another map.
  waveComes(1, 3);
  enters(1013);
  EXPECT_TRUE(reads("第1/3波"));
}

TEST_F(Story, GoesOnWhereItIsToldAgain) {
  constexpr int first = 1011;
  SendMsg_2_91(first);
  pass(1);
  CloseUI_CGCamera();
  ASSERT_TRUE(soon(8, [] { return waveNews->wave > 0; }));
  dungeons::InStage again;
  again.set_onlyid(first);
  // For the stage he is already in, the message only sets the clock: 100 seconds read as 00:01:40,
  // while the wave stays and no camera flies again.
  again.set_seconds(100);
  PushUI(UI_SubFB(1, 1));
  player->reply(again);
  pass(0.1f);
  EXPECT_TRUE(isOpen("SubFB")) << "he may be reading it";
  findScreen("SubFB")->close();
  EXPECT_FALSE(isOpen("CGCamera"));
  EXPECT_EQ(waveNews->wave, 1);
  EXPECT_TRUE(reads("00:01:40"));
  send_msg_7_35();
  pass(1);
  SendMsg_2_91(first);
  pass(1);
  EXPECT_TRUE(isOpen("CGCamera")) << "he comes anew";
  EXPECT_TRUE(isOpen("FBInside")) << "with the way out";
}

TEST_F(Story, BeginsTheSameStageAgainAtOnce) {
  constexpr int second = 1012;
  for (int times = 0; times < 2; ++times) {
    SendMsg_2_91(second);
    pass(1);
    EXPECT_TRUE(isOpen("FBInside")) << times;
    EXPECT_TRUE(g_getPlayerFightStatu()) << times;
    send_msg_7_35();
    pass(0.5f);
    EXPECT_FALSE(isOpen("FBInside"));
  }
}

TEST_F(Story, ShowsAQuestTheWayToItsStage) {
  constexpr int meetHimAgain = 7, atTheFerry = 1033, steward = 52104;
  for (int earlier = 1; earlier < meetHimAgain; ++earlier) player->character.quests[earlier] = QUESTFINISH;
  sendMsg_9_5(meetHimAgain, QT_GET, *PlayerPool.getNPCInScreenByID(steward));
  pass(0.2f);
  MissionInfo->OperateFunctionByMissionID(meetHimAgain);
  tapWords("断桥伏击");
  ASSERT_TRUE(isOpen("SubFB"));
  EXPECT_TRUE(reads("渡口激战", *shown("name")));

  SendMsg_2_91(atTheFerry);
  pass(1);
  player->character.stages[atTheFerry] = 0;  // the hero clears the stage
  MissionInfo->goesOnByItself = true;
  send_msg_7_35();
  pass(1);
  EXPECT_EQ(MissionInfo->GetDataByMissionID(meetHimAgain)->nActionType, QUESTCOMPLETED);
  EXPECT_TRUE(roadAhead()) << "he goes to hand it in";
  EXPECT_FALSE(isOpen("MainFB"));
}

TEST_F(Story, TakesTheFallenHeroOutAgainAndShowsHimHowToGrow) {
  SendMsg_2_91(1011);
  pass(1);
  ASSERT_TRUE(isOpen("FBInside"));
  CloseUI_CGCamera();
  player->falls();
  pass(0.5f);
  ASSERT_TRUE(isOpen("FB_Failed"));
  // Following the advice has to do more than open a page: it leaves the stage, closes its panels
  // and raises the hero, without send_msg_7_35 from the test.
  tapWords("装备精炼");
  pass(0.5f);
  EXPECT_TRUE(isOpen("RefineMain"));
  EXPECT_EQ(Map_GetNowMapData().MapID, mainCity);
  EXPECT_FALSE(isOpen("FBInside") || isOpen("FB_Failed"));
  EXPECT_TRUE(PlayerPool.getHero()->alive());
}

TEST_F(Story, WhoIsAdvisedToUseWhatIsNotYetOpenReadsWhenItWillBe) {
  PlayerPool.getHero()->dwLevel = 1;
  PushUI(findScreen("FB_Failed")->openSample());
  tapWords("坐骑培养");
  EXPECT_TRUE(reads("级开启"));
}

TEST_F(Story, EndsWhereTheNextStageIsTooHardForHisLevel) {
  InstanceInfo->current = {.onlyId = 3014};
  ASSERT_GT(mydb_pinsinfo_tbl[Instances::getNextStageOnlyID(3014)]["挑战等级"], PlayerPool.getHero()->dwLevel);
  stageWon(3014, StageGains{.gold = 5000});
  EXPECT_TRUE(reads("5秒后自动离开场景"));
  EXPECT_FALSE(reads("前进"));
  EXPECT_TRUE(soon(6, [] { return !isOpen("FB_Success"); }));
}

TEST_F(Story, EndsForAHeroWhoIsTooTiredToGoOn) {
  SendMsg_2_91(1011);
  pass(1);
  CloseUI_CGCamera();
  const int stage = InstanceInfo->getCurFBOnlyID()->onlyId;
  player->character.stamina = PlayerPool.getHero()->nBodyNum = 0;
  stageWon(stage, {});
  // Too little stamina leaves the button there but dead, whereas a level too low for the next
  // stage takes it away.
  EXPECT_FALSE(shown("go on")->touchable()) << "the way on";
  EXPECT_TRUE(reads("秒后自动离开场景"));
  ASSERT_TRUE(soon(7, [] { return !InstanceInfo->getCurFBOnlyID(); }));
  EXPECT_EQ(Map_GetNowMapData().MapID, mainCity);
}

TEST_F(Story, AStageThatIsLockedLetsNobodyIn) {
  // Difficulties count from 0. With 0 cleared, 1 is open and 2 is not.
  constexpr int stage = 1024, nightmare = 2;  // the hero has cleared the lowest difficulty
  SendMsg_2_91(stage, nightmare);
  pass(1);
  EXPECT_EQ(Map_GetNowMapData().MapID, mainCity);
  SendMsg_2_91(stage, nightmare - 1);
  pass(1);
  EXPECT_EQ(Map_GetNowMapData().MapID, bambooPath);
}

TEST_F(Story, PausesForAPlayerWhoFightsByHand) {
  SendMsg_2_91(1011);
  pass(1);
  PlayerPool.getHero()->stopRun();
  // A skill used by hand must hold back the walk that the hero would take by himself; he stands
  // for this second and sets off again within 8 more.
  UseSkill_Player(attackSlot);
  pass(1);  // the first wave only appears after 3 seconds
  EXPECT_TRUE(PlayerPool.getHero()->stepList.empty());
  EXPECT_TRUE(soon(8, [] { return !PlayerPool.getHero()->stepList.empty(); }));
}

TEST_F(Story, GoesWhereThePlayerSendsHimBeforeTheFight) {
  SendMsg_2_91(Instances::getOnlyIndex(1, storyLine, 1, 1));
  ASSERT_TRUE(soon(10, [] { return !PlayerPool.getHero()->stepList.empty() && !isOpen("CGCamera"); }));
  HeroRecord& hero = *PlayerPool.getHero();
  player->monsterAppears = {};  // no monsters appear
  ASSERT_TRUE(soon(10, [&] { return hero.stepList.empty() && hero.state == "stand"; }));
  // Ten walks with a pause that grows from 0 to 0.9 seconds, so the player's order falls at
  // different moments of the wait after which the hero goes back by himself.
  for (int tenths = 0; tenths < 10; ++tenths) {
    const MapCell there{hero.logicPos.x, hero.logicPos.y + 3};
    hero.runByAStar(there.x, there.y);
    pass(0.8f);
    EXPECT_EQ(hero.logicPos, there) << tenths;
    ASSERT_TRUE(soon(10, [&] { return hero.logicPos != there; })) << "then he goes back";
    ASSERT_TRUE(soon(10, [&] { return hero.stepList.empty() && hero.state == "stand"; }));
    pass(static_cast<float>(tenths) / 10);
  }
}

TEST_F(Story, AnArrowShowsTheWayWhileNobodyIsThere) {
  SendMsg_2_91(1011);
  pass(1);
  CloseUI_CGCamera();
  const HeroRecord& hero = *PlayerPool.getHero();
  bool points = false;
  for (int seconds = 0; seconds < 40 && !isOpen("FB_Success"); ++seconds) {
    pass(0.8f);
    points |= hero.dirArrow.has_value();
    if (!GetAutoSeletedTarget()) continue;
    // A target may have come just now. The arrow gets 0.2 seconds to go, and the target is asked
    // for again because it may be gone by then.
    pass(0.2f);
    EXPECT_FALSE(hero.dirArrow && GetAutoSeletedTarget()) << seconds;
  }
  EXPECT_TRUE(points);
}

TEST_F(Story, RewardsSpiritsAndSweepsWhatIsCleared) {
  PushUI(UI_SubFB(1, 2));
  // The last two numbers are what he has and what he needs. With 8 of 12 the tap leaves the panel
  // open; with 8 of 4 it pays.
  PushUI(UI_FB_LingQiReward(102, 3, 8, 12));
  tap(Tag("claim"));
  EXPECT_TRUE(isOpen("FB_LingQiReward")) << "8 of 12 are too few";
  findScreen("FB_LingQiReward")->close();

  PushUI(UI_FB_LingQiReward(102, 1, 8, 4));
  const std::int64_t gold = PlayerPool.getHero()->dwGold;
  tapWords("领取");
  PushUI(UI_FB_LingQiReward(102, 1, 8, 4));  // before the answer arrives
  pass(0.5f);
  EXPECT_GT(PlayerPool.getHero()->dwGold, gold);
  EXPECT_TRUE(reads("已领取", *findScreen("FB_LingQiReward")->root()));
  EXPECT_FALSE(shown("claim")->touchable());
  findScreen("FB_LingQiReward")->close();

  const int stamina = PlayerPool.getHero()->nBodyNum;
  tapWords("扫荡10次");
  pass(1);
  ASSERT_TRUE(isOpen("FBSweep"));
  EXPECT_LT(PlayerPool.getHero()->nBodyNum, stamina);
  tap(Tag("close"));
  EXPECT_TRUE(isOpen("FBSweep")) << "it closes once all is told";
  ASSERT_TRUE(soon(10, [] { return reads("第10次"); }));
  pass(2);
  tap(Tag("close"));
  EXPECT_FALSE(isOpen("FBSweep"));
}

// Client doesn't enter the practice world by itself as Adventure does, so a test can write its
// tables first.
class OperatorsStages : public Client {};

TEST_F(OperatorsStages, HaveRoomForAsManyDifficultiesAndRewardsAsTheTablesCount) {
  writeTable(
      "pinsinfo",
      "编号,大章节,子章节,子章节名称,副本类型,副本显示顺序,副本名称,最大难度,挑战等级\n1011,1,101,林间迷雾,0,1,初入竹海,3,1\n");
  writeTable("pinsprize", "编号,子章节,所需灵气,奖励\n1,101,1,701001-5\n2,101,2,701001-5\n3,101,3,701001-5\n4,101,4,701001-5\n");
  enterPracticeWorld();
  // Difficulties 0 to 2 are cleared and the table's highest is 3, so the fourth one is next and is
  // chosen. It can't be swept until it is cleared as well, which an entry of 3 says.
  InstanceInfo->nHard = {{1011, 2}};
  PushUI(UI_SubFB(1, 1));
  pass(0.1f);
  EXPECT_TRUE(reads("噩梦") && reads("难度4")) << "the next to clear";
  EXPECT_FALSE(shows(Tag("sweep"))) << "it is chosen";
  InstanceInfo->nHard = {{1011, 3}};
  stagesChanged();
  EXPECT_TRUE(shows(Tag("sweep")));
  std::vector<NodeRef> chests;
  for (const Held<Node>& chest : shown("chests")->children()) chests.emplace_back(*chest);
  ASSERT_EQ(chests.size(), 4u);
  tap(*chests.back());
  EXPECT_TRUE(isOpen("FB_LingQiReward"));
}

TEST_F(OperatorsStages, TheDaysLastEliteChallengeLeadsToNoOther) {
  writeTable("pinsinfo",
             "编号,大章节,子章节,子章节名称,副本类型,副本显示顺序,副本名称,最大难度,是否可前进\n"
             "1111,1,111,林间迷雾,1,1,初入竹海,3,1\n1112,1,111,林间迷雾,1,2,雾中足迹,3,1\n");
  enterPracticeWorld();
  enterMap(bambooPath, {11, 25});
  dungeons::InStage inside;
  inside.set_onlyid(1111);
  player->reply(inside);
  InstanceInfo->nHard = {{1111, 0}};
  // Two of three challenges are used, so one is left and the result goes on. The reference stays
  // bound to the shared entry; raising it to 3 leaves none.
  RightTimes& challenges = (*VIP_RightTimes)[VIP_RIGHT::VR_HERO_TIME] = {2, 3};
  dungeons::StageEnds ends;
  ends.set_onlyid(1111);
  ends.set_won(true);
  player->reply(ends);
  pass(0.5f);
  ASSERT_TRUE(isOpen("FB_Success"));
  EXPECT_TRUE(reads("秒后自动传送至下一场景"));
  challenges.nInsTimes = 3;
  dailyTimesChanged();
  EXPECT_TRUE(reads("秒后自动离开场景"));
}

TEST_F(Story, AResultListensForWhatIsClearedAndEndsWithItsMap) {
  const int first = Instances::getOnlyIndex(1, storyLine, 1, 1), stage = Instances::getOnlyIndex(1, storyLine, 1, 2);
  enterMap(bambooPath, {11, 25});
  dungeons::InStage inside;
  inside.set_onlyid(stage);
  player->reply(inside);
  // The stage before is cleared, this one isn't yet: its victory is told first and the list of
  // cleared stages later. The way on opens only with that list.
  InstanceInfo->nHard = {{first, 0}};
  dungeons::StageEnds ends;
  ends.set_onlyid(stage);
  ends.set_won(true);
  player->reply(ends);
  pass(0.5f);
  ASSERT_TRUE(isOpen("FB_Success"));
  EXPECT_FALSE(shown("go on")->touchable());
  dungeons::Stages cleared;
  cleared.add_cleared()->set_onlyid(stage);
  player->reply(cleared);
  pass(0.1f);
  EXPECT_TRUE(shown("go on")->touchable());
  int& level = PlayerPool.getHero()->dwLevel;
  const int grown = std::exchange(level, 1);
  heroChanged();
  EXPECT_FALSE(shows("go on"));
  EXPECT_TRUE(reads("秒后自动离开场景"));
  level = grown;  // the experience of this stage has raised the hero's level
  heroChanged();
  EXPECT_TRUE(shows("go on"));
  EXPECT_TRUE(reads("秒后自动传送至下一场景"));
  enterMap(mainCity, {20, 20});
  EXPECT_FALSE(isOpen("FB_Success"));
  pass(7);
  EXPECT_EQ(Map_GetNowMapData().MapID, mainCity) << "nobody is sent on from here";
}

// A player whose connection broke in a stage returns into it at his next login.
struct Return : TestServer, testing::WithParamInterface<std::string_view> {};
TEST_P(Return, LeadsIntoTheStageWhateverIsToldFirst) {
  login::LoginResult welcome;
  welcome.set_errorcode(0);
  welcome.mutable_character()->set_szname("Lei");
  tell(welcome);
  pass(6);
  // Each letter sends one message: h the hero, m the map, s the stage. The stage may be told
  // before there is a map or a hero, and must still open once they have come.
  for (const char next : GetParam()) {
    if (next == 'h') {
      logic::HeroRecord hero;
      hero.set_id(5);
      hero.set_nnowhp(100);
      hero.set_dwmaxhp(100);
      tell(hero);
    } else if (next == 'm') {
      logic::EnterMap map;
      map.set_mapid(bambooPath);
      tell(map);
    } else {
      dungeons::InStage stage;
      stage.set_onlyid(1011);
      tell(stage);
    }
  }
  EXPECT_TRUE(isOpen("CGCamera"));
  CloseUI_CGCamera();
  pass(0.1f);
  EXPECT_EQ(Map_GetNowMapData().MapID, bambooPath);
  EXPECT_TRUE(isOpen("FBInside"));
}
INSTANTIATE_TEST_SUITE_P(Orders, Return, testing::Values("smh", "shm", "msh", "mhs", "hsm"));

TEST_F(Story, WhatASweepBringsFallsIntoALine) {
  PushUI(findScreen("FBSweep")->openSample());
  pass(3);
  const Vec2 first = shown("slot0")->position();
  for (const int place : {1, 2}) {
    const Vec2 next = shown(nth("slot", place))->position();
    EXPECT_FLOAT_EQ(next.y, first.y) << place;
    EXPECT_FLOAT_EQ(next.x, first.x + 128 * static_cast<float>(place)) << place;
  }
}

TEST_F(Client, AnUpdateBringsOtherChapters) {
  EXPECT_GT(Instances::mainChapters(), 1);
  writeTable("pinsinfo", "编号,大章节,子章节,副本类型\n1,1,7,0\n2,1,9,0\n");
  addUpdates(folder);
  EXPECT_EQ(Instances::mainChapters(), 1);
  // The place counts, not the number: of the chapters 7 and 9, stage 2 belongs to the second, so
  // its index is 2.
  EXPECT_EQ(Instances::subIndexOf(2), 2);
}

}  // namespace
