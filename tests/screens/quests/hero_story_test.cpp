/*
 * Plays the story on creationMap. The fixture tells the client that the hero is inside, enters the
 * map and waits for his arrival; the tests then move on with taps on the tips and with numbered
 * waves. The tips end in automatic fighting, wave 4 brings the farewell, and a message with inside
 * set to false or a change of map ends it all. Until then the hero bears another clan name, and
 * his second skill is held back until the fight has moved on.
 */
#include "player.h"
#include "proto/dungeons.pb.h"
#include "proto/logic.pb.h"
#include "proto/quests.pb.h"
#include "screens/kit/waypoint_fight.h"
#include "screens/quests.h"
#include "state/fighting.h"
#include "state/skills.h"
#include "test_server.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

struct Story : Client {
  Story() {
    enterPracticeWorld();
    tell(true);  // sent before or after the map
    enterMap(creationMap, {19, 20});
    pass(0.2f);
    arrive();
  }
  void tell(bool inside) {
    quest::HeroStory story;
    story.set_inside(inside);
    player->reply(story);
    pass(0.2f);
  }
  void wave(int number) {
    dungeons::stPInsPlayerWaveNotice notice;
    notice.set_waveid(number);
    player->reply(notice);
    pass(0.2f);
  }
  void readOn() { tap(*findScreen("HeroStory")->root()->find("tip")); }
};

TEST_F(Story, TipsLeadToAutomaticFighting) {
  EXPECT_TRUE(GetUI_HeroStory());
  EXPECT_TRUE(reads("会长云中鹤！谢天谢地"));
  EXPECT_FALSE(skillInSlot(2)) << "one skill is enough to begin with";
  // Three taps turn to the next tips, and the fourth, on the last of them, starts the fight.
  for (const char* next : {"地面", "即可释放", "挂机按钮"}) {
    readOn();
    EXPECT_TRUE(reads(next)) << next;
  }
  EXPECT_FALSE(g_getPlayerFightStatu());
  readOn();
  EXPECT_TRUE(g_getPlayerFightStatu());
  wave(2);
  EXPECT_TRUE(reads("释放职业技能"));
  EXPECT_TRUE(skillInSlot(2));
}

TEST_F(Story, NobodyIsToldToUseSkillsThatHeLacks) {
  // Leaves him the plain attack alone, so the tip of wave 2 would ask for something he can't do.
  // The tip of wave 3 still comes.
  heroSkills->slots = {{attackSlot, heroSkills->slots[attackSlot]}};
  wave(2);
  EXPECT_FALSE(reads("释放职业技能"));
  wave(3);
  EXPECT_TRUE(reads("击败王城主"));
}

TEST_F(Story, WhoSwitchesAutomaticFightingOffFightsHimself) {
  for (int tips = 0; tips < 4; ++tips) readOn();
  constexpr Tag automatic = "fights";
  pass(10);
  // The last tip named this button, so a late tap on it counts as obeying and leaves the fight on.
  // The next one, three seconds later, is his own wish and ends it.
  tap(automatic);
  EXPECT_TRUE(g_getPlayerFightStatu()) << "the last tip has told him to tap there";
  pass(3);
  tap(automatic);
  ASSERT_FALSE(g_getPlayerFightStatu());
  // Clears the steps left over from the fight, so that any found after 20 seconds would be new
  // ones.
  PlayerPool.getHero()->stopRun();
  pass(20);
  EXPECT_FALSE(g_getPlayerFightStatu());
  EXPECT_TRUE(PlayerPool.getHero()->stepList.empty());
}

TEST_F(Story, WhoFollowsTheLastTipIsNotToldAgainAndCanStop) {
  for (int tips = 0; tips < 3; ++tips) readOn();
  ASSERT_TRUE(reads("挂机按钮"));
  constexpr Tag automatic = "fights";
  // Here the tap itself starts the fight and takes the tip away, so the next tap may stop it.
  tap(automatic);
  EXPECT_TRUE(g_getPlayerFightStatu());
  EXPECT_FALSE(reads("挂机按钮"));
  pass(3);
  tap(automatic);
  EXPECT_FALSE(g_getPlayerFightStatu());
}

TEST_F(Story, TheTapThatTheLastTipAsksForNeverEndsTheFight) {
  constexpr Tag automatic = "fights";
  // He finds the button before he is told of it. When the tip asks for it later, an ordinary tap
  // would switch the running fight off.
  tap(automatic);
  for (int tips = 0; tips < 3; ++tips) readOn();
  pass(3);
  tap(automatic);
  EXPECT_TRUE(g_getPlayerFightStatu());
}

TEST_F(Story, AnArrowShowsTheWayUntilSomebodyComes) {
  const HeroRecord& hero = *PlayerPool.getHero();
  EXPECT_TRUE(hero.dirArrow);
  Role& monster = roleAppears(90001);
  monster.pType = Role::monster;
  // On the hero's own cell the monster is surely near, and the arrow has nothing left to show.
  monster.standAt(hero.logicPos);
  pass(0.2f);
  EXPECT_FALSE(hero.dirArrow);
  roleLeaves(90001);
  pass(0.2f);
  EXPECT_TRUE(hero.dirArrow);
}

TEST_F(Story, AfterEachFightHeReturnsToTheEndOfTheWay) {
  HeroRecord& hero = *PlayerPool.getHero();
  player->takenTo(creationMap, MapCell{19, 14});
  const auto returns = [&] { return soon(10, [&] { return hero.logicPos == MapCell{19, 7}; }); };
  EXPECT_TRUE(returns());
  // Both the server's cell and the client's are set back, so that the two agree before he walks
  // again.
  player->at.cell = {19, 14};
  hero.standAt(player->at.cell);
  EXPECT_TRUE(returns());
}

TEST_F(Client, BehindTheEndOfAWayNoArrowPointsAnywhere) {
  enterPracticeWorld();
  const HeroRecord& hero = *PlayerPool.getHero();
  const MapCell end{hero.logicPos.x + 3, hero.logicPos.y};
  const WaypointFight fight({.points = {end}, .leadsOn = true});
  pass(0.2f);
  EXPECT_TRUE(hero.dirArrow);
  pass(4);
  EXPECT_EQ(hero.logicPos, end);
  EXPECT_FALSE(hero.dirArrow);
}

TEST_F(Story, ItEndsAWhileAfterTheLastWave) {
  const std::string guild = "听雪楼";
  EXPECT_EQ(PlayerPool.getHero()->szClanName, "Varnholt");
  wave(4);
  EXPECT_TRUE(reads("会长我们快撤"));
  EXPECT_FALSE(reads("踏入江湖"));
  // The farewell stays for a while before the next words come; 16 seconds are enough for that.
  pass(16);
  EXPECT_TRUE(reads("踏入江湖"));
  tell(false);
  EXPECT_FALSE(GetUI_HeroStory());
  EXPECT_EQ(PlayerPool.getHero()->szClanName, guild);
  EXPECT_TRUE(reads("开始旅程"));
  pass(11);
  EXPECT_FALSE(reads("开始旅程"));
}

struct Return : TestServer {};
TEST_F(Return, WhoComesBackIntoTheLastWaveLeavesTheStoryToo) {
  quest::HeroStory story;
  story.set_inside(true);
  dungeons::stPInsPlayerWaveNotice last;
  last.set_waveid(4);
  logic::HeroRecord hero;
  hero.set_id(5);
  hero.set_nnowhp(100);
  logic::EnterMap map;
  map.set_mapid(creationMap);
  // The story and its last wave arrive before there is a map, and the farewell must still follow
  // once the map is entered.
  tell(hero);
  tell(story);
  tell(last);
  tell(map);
  pass(3);
  EXPECT_TRUE(reads("会长我们快撤"));
  pass(20);
  EXPECT_TRUE(reads("踏入江湖"));
}

TEST_F(Story, AnotherMapEndsItAsWell) {
  // No message says that the story is over; the new map has to be enough.
  enterMap(1006, {32, 33});
  pass(1.5f);
  EXPECT_FALSE(GetUI_HeroStory());
  EXPECT_TRUE(skillInSlot(2));
  EXPECT_EQ(PlayerPool.getHero()->szClanName, "听雪楼");
  EXPECT_TRUE(reads("开始旅程"));
}

}  // namespace
