/*
 * Checks what the tracker at the side of the HUD shows for quests, a ring task, daily tasks, VIP
 * experience, a team and the altar of a map. The fixture writes small tables, enters the practice
 * world and then clears the quests, the ring task, the open daily tasks and the VIP row, so that a
 * test sees just what it adds. Tests change the shared state, have the rows drawn again through
 * show or g_UpdateCurMissionBox, and read them back with rows and lit. Touches go to the screen
 * points of the rows, as a finger's would.
 */
#include "base/server_clock.h"
#include "base/text.h"
#include "client.h"
#include "player.h"
#include "practice/accounts.h"
#include "proto/dragon_ridge.pb.h"
#include "proto/team.pb.h"
#include "screens/hud.h"
#include "state/daily_missions.h"
#include "state/quests.h"
#include "state/vip.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Both arrays share their index: the row on grounds[i] has its text in words[i].
constexpr Tag grounds[] = {"quest0", "quest1", "quest2"}, words[] = {"quest text0", "quest text1", "quest text2"};
constexpr Tag rowWords = "row text", waysButton = "ways";
// Tag of the child of a ground that is visible while its row is lit.
constexpr int light = 777;

class Tracker : public Client {
 protected:
  Tracker() {
    // The quests differ in 目标类型, on which the texts of the rows depend. 任务类型 1 reads as [主] and 2
    // as [支]. An open quest names NPC 52103, a completed one 52101. The level 86 of quest 3 is
    // shown as 1转6级.
    write("tables/questinfo.csv",
          "编号,任务名称|questname,任务类型|byQuestType,目标类型|byQuestTargetType,任务所需等级|dwLvNeed,"
          "任务目标|questtarget,开始npc|szBeginNpcList,结束npc|szEndNpcList,资源提示,点击任务目标挂接引导编号\n"
          "1,主线,1,6,0,去见铁匠,52103,52101,0,0\n"
          "2,猎杀,2,2,0,,52103,52101,0,0\n"
          "3,练级,2,1,86,提升等级,52103,52101,1,0\n"
          "4,收集,2,9,0,收集信物,52103,52101,0,0\n"
          "5,杂务,2,7,0,四处走走,52103,52101,0,0\n"
          "1000,远行,2,6,0,去见铁匠,52103,52101,4,0\n");
    // The rows name monster 1 灰狼, without the part from the underscore on. Monster 2 has another
    // Type, and its row says 采集 instead of 击败.
    writeTable("monster", "编号,MonsterName,Type,MapID,PointX,PointY\n1,灰狼_精英,1,1006,32,30\n2,灵草,9,1006,32,30\n");
    std::string daily = "编号,活动开启等级|dwLevel\n";
    for (int task = 1; task <= 12; ++task) daily += std::to_string(task) + ",1\n";
    writeTable("dailyactivity", daily);
    writeTable("mapinfo",
               "MapID,MapName,传送点坐标X|dwTransmitx,传送点坐标Y|dwTransmity,特殊地图标示|nSpecialMark\n"
               "9,魔龙岭,0,0,41\n1006,主城,32,33,0\n");
    write("maps/9.map", "map\n..\n..\n");
    enterPracticeWorld();
    // With all twelve tasks claimed there is no row for daily tasks, so a test that wants one has
    // to open some again.
    dailyTasks(12, 12);
    MissionInfo->LoopDataList = {};
    VipInfo->gainsOnline = false;
    show({});
  }

  // Marks tasks 1 to claimed as claimed and the rest up to open as unclaimed: (3, 12) makes the
  // row read 3/12. It draws nothing, so show or g_UpdateCurMissionBox has to follow.
  static void dailyTasks(int claimed, int open) {
    for (int task = 1; task <= open; ++task) dailyMissions->tasks[task] = task <= claimed;
  }
  // Replaces the whole list, so a quest that is left out is gone. Announcing the change is part of
  // it, as the tests read the rows right afterwards.
  void show(std::vector<QuestRecord> quests) {
    MissionInfo->quests = std::move(quests);
    missionsChanged();
  }
  std::vector<std::string> rows() {
    std::vector<std::string> rows;
    // Hidden slots are skipped, so the size of the result is the number of visible rows.
    for (const int tag : words)
      if (shows(tag)) rows.push_back(text(tag));
    return rows;
  }
  // Returns which of the visible rows is lit, from 1.
  int lit() {
    // The ground is tested before its child is looked up, as fewer than three rows may be visible.
    // The result is 0 if no row is lit.
    for (int i = 0; i < 3; ++i)
      if (const NodeRef ground = shown(grounds[i]); ground && ground->child(light)->visible()) return i + 1;
    return 0;
  }
  // Moves a finger by way, upwards if positive, which turns to later rows. It begins in the middle
  // of row from, which has to be visible.
  void swipe(float way, int from = 0) {
    pass(0.5f);  // so that taps on the rows count
    const Vec2 middle = shown(grounds[from])->screenPoint(shown(grounds[from])->centre());
    touchBegan(middle);
    touchMoved(middle + Vec2{0, way});
    touchEnded(middle + Vec2{0, way});
  }
  // Joins the texts of the floating messages and then removes them, so that the next call returns
  // just what came later. Labels deeper than the children of a message aren't read.
  std::string floating() {
    std::string words;
    for (const Held<Node>& message : G_MsgLayer().children())
      for (const Held<Node>& child : message->children())
        if (const auto* label = dynamic_cast<const Label*>(child.get())) words += label->text();
    G_MsgLayer().removeChildren();
    return words;
  }
};

TEST_F(Tracker, SaysWhatAQuestWaitsFor) {
  // A target is a monster, the number done and the number asked for: two of five wolves, none of
  // three herbs.
  const QuestRecord::Target wolves{1, 2, 5}, herbs{2, 0, 3}, nothing{};
  // The herbs are the second target of quest 2 but come first in its text. Quest 5 counts 0/3
  // although its first target is empty, and quest 4, with nothing but an empty target, still shows
  // 0/0.
  const std::pair<QuestRecord, const char*> cases[] = {
      {{1, QUESTNEW}, "[主]主线(可接)\n寻找：仓库管事"},
      {{1, QUESTDOING}, "[主]主线(进行中)\n去见铁匠"},
      {{2, QUESTCOMPLETED}, "[支]猎杀(可交付)\n寻找：铁匠 欧冶平"},
      {{2, QUESTDOING, {wolves, herbs}}, "[支]猎杀(进行中)\n采集：灵草(0/3)\n击败：灰狼(2/5)"},
      {{3, QUESTDOING, {nothing}}, "[支]练级(进行中)\n提升等级"},
      {{4, QUESTDOING, {nothing}}, "[支]收集(进行中)\n收集信物 (0/0)"},
      {{5, QUESTDOING, {nothing, herbs}}, "[支]杂务(进行中)\n四处走走 (0/3)"}};
  for (const auto& [quest, words] : cases) {
    show({quest});
    EXPECT_THAT(rows(), ElementsAre(words));
  }
  g_setMissionBoxStyle(1);
  show({{3, QUESTDOING}});
  EXPECT_THAT(text(rowWords), testing::StartsWith("[支]练级(达到1转6级)\n途径："));
  EXPECT_EQ(std::ranges::count(text(rowWords), '\n'), 3) << "no more than three ways";
  // The quests vanish while the team is in front, so the list has to notice on its return that its
  // last row is out of date.
  tap(Tag("team tab"));
  show({});
  tap(Tag("quest tab"));
  EXPECT_FALSE(shows("way")) << "the last quest is done, and the team has left the list";
}

TEST_F(Tracker, ATeamStandsInTheSlotsOfTheQuests) {
  team::Team told;
  // Five members are more than the three slots hold, and the leader isn't the first of them.
  for (const char* name : {"甲一", "乙二", "丙三", "丁四", "戊五"}) {
    team::Member& member = *told.add_members();
    member.set_name(utf2asc(name));
    member.set_master(std::string(name) == "丙三");
    member.set_nowhp(50);
    member.set_maxhp(100);
  }
  player->reply(told);
  PlayerPool.getHero()->dwGroupId = 7;
  tap(Tag("team tab"));
  pass(0.5f);
  // The names come in the order of this list, not in that of the screen: the result tells who is
  // shown, but not where.
  const auto members = [] {
    std::string shown;
    for (const char* name : {"甲一", "乙二", "丙三", "丁四", "戊五"})
      if (reads(name, G_HudLayer())) shown += name;
    return shown;
  };
  EXPECT_EQ(members(), "甲一乙二丙三") << "the leader and the first two others";
  const auto drag = [this](float way) {
    const Vec2 row = shown("member")->screenPoint(shown("member")->centre());
    touchBegan(row);
    touchMoved(row + Vec2{0, way});
    touchEnded(row + Vec2{0, way});
    pass(0.5f);
  };
  // The first drag turns from three members to the other two. The second finds no more and has to
  // leave them there.
  for (int times = 0; times < 2; ++times) {
    drag(40);
    EXPECT_EQ(members(), "丁四戊五");
  }
  drag(-40);
  EXPECT_EQ(members(), "甲一乙二丙三");
  EXPECT_FALSE(isOpen("WordMenu")) << "nobody was tapped";
  g_setMissionBoxStyle(1);
  EXPECT_TRUE(reads("丁四", G_HudLayer())) << "the list holds them all";
  g_setMissionBoxStyle(2);
}

TEST_F(Tracker, ListsRingAndDailyTasksBehindTheMainQuests) {
  dailyTasks(3, 12);
  // The fourth round asks for nine of monster 1, which gives 第4环 and 灰狼(0/9).
  MissionInfo->LoopDataList = {.nID = 1, .bStatus = 1, .dwLoops = 4, .type = 1, .dwMonsterID = 1, .dwTotalCount = 9};
  VipInfo->gainsOnline = true;
  // Two quests, the ring, the daily tasks and the VIP row make five rows for three slots. The main
  // quest leads, and the side quest comes after the ring and the daily tasks, on the second page.
  show({{1, QUESTNEW}, {4, QUESTNEW}});
  EXPECT_THAT(rows(), ElementsAre("[主]主线(可接)\n寻找：仓库管事", "[环]第4环(进行中)\n击杀:灰狼(0/9)",
                                  "[日]每日任务(进行中)\n进度：3/12"));
  // A move of 6 is just enough to turn the list, while one of 5 below still counts as a tap.
  swipe(6);
  EXPECT_THAT(rows(), ElementsAre("[支]收集(可接)\n寻找：仓库管事", testing::StartsWith("[VIP]在线可获得VIP经验\n剩余：")));
  swipe(50);
  EXPECT_EQ(rows().size(), 2u) << "there are no more";
  swipe(-5);
  EXPECT_EQ(rows().size(), 2u) << "that was a tap";
  swipe(-6);
  EXPECT_EQ(rows().size(), 3u);
  // Without the daily row the side quest moves up from the second page into the third slot.
  dailyTasks(12, 12);
  g_UpdateCurMissionBox();
  EXPECT_THAT(rows()[2], testing::StartsWith("[支]收集"));
}

TEST_F(Tracker, AFlickTurnsItWhereverItBeginsAndEnds) {
  const QuestRecord hunt{2, QUESTDOING, {{1, 2, 5}, {1, 2, 5}, {1, 2, 5}, {1, 2, 5}}};  // its texts are longer than the tracker
  show({{1, QUESTNEW}, hunt, {4, QUESTNEW}, {5, QUESTNEW}});
  // Four quests make a page of three and a page of one. The way back begins on row 0, the one row
  // that the second page shows, while the way there begins on each row in turn.
  for (const int row : {0, 1, 2}) {
    swipe(170, row);
    EXPECT_THAT(rows(), ElementsAre(testing::StartsWith("[支]杂务"))) << row;
    swipe(-170);
    EXPECT_EQ(rows().size(), 3u) << row;
  }
}

TEST_F(Tracker, VipExperienceCountsDown) {
  VipInfo->gainsOnline = true;
  VipInfo->vipExp = 4470 - 24;  // 300 seconds online are missing to the limit of VIP 6
  // The practice account gets the same number, so that client and server agree on the experience
  // from which he starts.
  practiceAccounts()["visitor"].characters.begin()->second.grown["vip experience"][0] = 4470 - 24;
  VipInfo->toldAt = runTime();
  // The minutes are rounded up: 300 seconds read 5分, and the 179 that are left after 121 read 3分.
  // After 240 more, 361 have passed and the limit is reached.
  show({});
  EXPECT_THAT(rows(), ElementsAre("[VIP]在线可获得VIP经验\n剩余：5分"));
  pass(121);
  EXPECT_THAT(rows(), ElementsAre("[VIP]在线可获得VIP经验\n剩余：3分"));
  pass(240);
  EXPECT_THAT(rows(), ElementsAre("[VIP]在线可获得VIP经验\n在线获取经验已达上限"));
  // Setting the field tells nobody, so the rows are brought up to date by hand.
  PlayerPool.getHero()->VIPLevel = 12;
  g_UpdateCurMissionBox();
  EXPECT_THAT(rows(), ElementsAre("[VIP]在线可获得VIP经验\nVIP已升最高等级"));
  tap(grounds[0]);
  EXPECT_TRUE(isOpen("payMain"));
}

TEST_F(Tracker, TheChosenQuestKeepsTheLight) {
  // The rows keep the order of these quests, so the main quest 1 stands in the second one.
  const std::vector<QuestRecord> quests{{4, QUESTNEW}, {1, QUESTNEW}, {5, QUESTNEW}};
  show(quests);
  EXPECT_EQ(lit(), 2) << "the main quest, before any choice";
  tap(grounds[2]);
  EXPECT_EQ(lit(), 3);
  // The same quests told again don't undo the choice. When the chosen quest is missing below, the
  // light falls back to the main quest, and without quests the chosen ID is -1.
  show(quests);
  EXPECT_EQ(lit(), 3);
  EXPECT_EQ(g_GetClickMissionID(), 5);
  show({{4, QUESTNEW}, {1, QUESTNEW}});
  EXPECT_EQ(lit(), 2);
  show({});
  EXPECT_EQ(g_GetClickMissionID(), -1);
}

TEST_F(Tracker, TheChosenQuestStaysInSightWhenItMoves) {
  show({{1, QUESTNEW}, {2, QUESTNEW}, {4, QUESTNEW}, {5, QUESTNEW}});
  // Turns to the second page, where quest 5 stands alone, so that the tap chooses it.
  swipe(60);
  tap(grounds[0]);
  // Quest 5 is now the second of the list, and the tracker has to turn back to the first page to
  // keep it in sight.
  show({{1, QUESTNEW}, {5, QUESTDOING}, {2, QUESTNEW}, {4, QUESTNEW}});
  EXPECT_THAT(rows()[1], testing::StartsWith("[支]杂务"));
  swipe(60);
  EXPECT_THAT(rows(), ElementsAre(testing::StartsWith("[支]收集"))) << "the player may turn to others";
}

// If there are no more rows, a tap whose finger slips still counts. It always means the quest on which the finger came down.
TEST_F(Tracker, ATapThatSlipsALittleCounts) {
  show({{4, QUESTNEW}, {1, QUESTNEW}, {5, QUESTNEW}});
  pass(0.5f);
  // Touches the third row, runs meanwhile while the finger is down, lifts it at a distance of way
  // and returns the chosen quest.
  const auto slip = [&](
                        float way, const std::function<void()>& meanwhile = [] {}) {
    const Vec2 middle = shown(grounds[2])->screenPoint(shown(grounds[2])->centre());
    touchBegan(middle);
    meanwhile();
    touchEnded(middle + Vec2{0, way});
    pass(0.5f);
    return g_GetClickMissionID();
  };
  // A move of 12 would turn a longer list, but three quests fill just one page.
  EXPECT_EQ(slip(12), 5);
  show({{4, QUESTNEW}, {5, QUESTNEW}, {1, QUESTNEW}});
  pass(0.5f);
  EXPECT_EQ(slip(-12), 1);
  // Quest 1 is in the third row when the finger comes down and quest 5 when it is lifted. The
  // choice has to be 1.
  EXPECT_EQ(slip(0, [&] { show({{4, QUESTNEW}, {1, QUESTNEW}, {5, QUESTNEW}}); }), 1) << "another one has taken its place";
  problems.clear();  // the tables of this test have few columns
}

TEST_F(Tracker, OffersTheWaysToWhatAQuestAsksFor) {
  show({{3, QUESTDOING}});
  EXPECT_TRUE(shows(waysButton));
  tap(waysButton);
  pass(1);
  EXPECT_TRUE(reads("缺少经验?"));
  show({{3, QUESTDOING}, {4, QUESTNEW}});
  EXPECT_TRUE(shows(waysButton)) << "whatever else he could do";
  // Once quest 3 is no longer under way, both the button and the list of ways that it opened have
  // to go.
  show({{3, QUESTNEW}, {4, QUESTDOING}});
  EXPECT_FALSE(shows(waysButton));
  EXPECT_FALSE(reads("缺少经验?"));
  // Quest 1000 is under way but has 4 under 资源提示, where quest 3 has 1. Quest 3 is finished.
  // Neither offers ways.
  for (const QuestRecord& other : {QuestRecord{1000, QUESTDOING}, QuestRecord{3, QUESTFINISH}}) {
    show({other});
    EXPECT_FALSE(shows(waysButton)) << other.nID;
  }
}

TEST_F(Tracker, StepsAsideAndComesBack) {
  show({{1, QUESTNEW}});
  const auto x = [&] { return shown(grounds[0])->screenPoint({0, 0}).x; };
  const float home = x();
  // Ends with the tracker aside, so that the calls below have something to bring back.
  for (const bool aside : {true, false, true}) {
    doubleTap(Tag("quest fold"));
    pass(0.7f);
    EXPECT_EQ(x() < home - 250, aside);
  }
  UpdateUI_MainUI_2_MoveRight();
  // The second call finds the tracker at home already and mustn't push it any further.
  UpdateUI_MainUI_2_MoveRight();
  EXPECT_NEAR(x(), home, 0.1);
}

TEST_F(Tracker, ARingsInstanceLeavesNoRoomForQuests) {
  show({{1, QUESTNEW}});
  g_setMissionBoxTouch(true);
  tap(grounds[0]);
  EXPECT_EQ(floating(), "环式副本进行中，无法进行任务操作");
  // No step is planned, so the tap has not set the hero walking to the NPC either.
  EXPECT_EQ(PlayerPool.getHero()->stepList.size(), 0u);
}

TEST_F(Tracker, TheAltarOfTheDragonRidgeTellsWhyItIsClosed) {
  enterMap(9, {0, 0});
  const auto tell = [&](int count, bool opened) {
    ridge::Energy energy;
    energy.set_ncount(count);
    energy.set_bopen(opened);
    player->reply(energy);
    pass(0.1f);
  };
  const auto at = [](int hour, int minute, int second = 0) {
    // Sets the server's clock to a time of one fixed day. Taking off eastOfGreenwich makes hour
    // and minute local time, in which the altar's hours are given.
    constexpr int day = 24 * 60 * 60;
    server.set(day * 20833. - eastOfGreenwich() + (hour * 60 + minute) * 60 + second);
  };
  // The reasons have an order: missing energy comes before the hours, and the hours before an
  // altar already opened today, as the third case shows. 999 reads 99%, since the share is rounded
  // down, and 2000 stays at 100%. 10:00:00 is within the hours, 20:30:01 is not.
  struct {
    int count, hour, minute, second;
    bool opened;
    const char *share, *answer;
  } cases[] = {{999, 12, 0, 0, false, "99%", "伏魔能量暂未攒满"},
               {2000, 9, 59, 0, false, "100%", "祭坛在10:00-20:30之间开启"},
               {1000, 20, 30, 1, true, "100%", "祭坛在10:00-20:30之间开启"},
               {1000, 10, 0, 0, true, "100%", "祭坛每日只可开启一次"},
               {1000, 10, 0, 0, false, "100%", ""}};
  arrive();
  pass(0.1f);
  floating();  // removes the warning of this map
  for (const auto& test : cases) {
    tell(test.count, test.opened);
    at(test.hour, test.minute, test.second);
    EXPECT_EQ(text(Tag("energy share")), test.share);
    tap(rowWords);
    EXPECT_EQ(floating(), test.answer);
  }
  floating();
  // The point is taken before the touch, so the finger comes down and leaves at the same place
  // although the row changes in between.
  const Vec2 energy = shown(rowWords)->screenPoint({60, 50});
  pass(0.5f);
  touchBegan(energy);
  tell(20, false);  // another player has brought energy
  touchEnded(energy);
  EXPECT_EQ(floating(), "伏魔能量暂未攒满") << "news takes no tap away";
  // Elsewhere the row of the altar makes room for the quests again.
  enterMap(1006, {32, 33});
  show({{1, QUESTNEW}});
  EXPECT_EQ(rows().size(), 1u);
}

}  // namespace
