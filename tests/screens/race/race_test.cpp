/*
 * Runs the spring race from its preparation to the list of places, including runes, skills, giving
 * up and coming too late. The fixture joins during preparation, and tests that need the race
 * itself first let 11 seconds pass. Progress is read from SpringRaceInfo, while the current map's
 * mark tells whether the hero is still taking part. Tests of single windows skip the run and call
 * raceEnded(), raceSkillLearned() or raceChanged() directly.
 */
#include "state/spring_race.h"

#include <fstream>

#include "base/server_clock.h"
#include "base/text.h"
#include "client.h"
#include "engine/pause.h"
#include "engine/takers.h"
#include "hours.h"
#include "state/npcs.h"
#include "state/skills.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr Tag answer = "confirm";

// The hour must be set before the message that asks to join, since joining depends on the event
// being open.
struct SpringRaceTest : Client {
  SpringRaceTest() {
    enterPracticeWorld();
    useHourOf(OA_SPRINGRACE, preparation);
    send_msg_21_27();
    pass(1);
  }
};

TEST_F(SpringRaceTest, LeadsFromOneToTheNextAndEndsWithPlaces) {
  ASSERT_EQ(Map_GetNowMapData().nSpecialMark, MapMark::springRace);
  EXPECT_TRUE(reads("准备时间："));
  pass(11);
  EXPECT_TRUE(reads("活动倒计时："));
  for (int next = 52611; next <= 52616; ++next) {
    ASSERT_EQ(SpringRaceInfo->npcId, next);
    tap("前往");
    const TableRow row = mydb_jingsu_npc_tbl[next];
    // An empty stepList means that the hero has arrived. The limit of 60 seconds keeps a blocked
    // path from hanging the test.
    for (int seconds = 0; seconds < 60 && !PlayerPool.getHero()->stepList.empty(); ++seconds) pass(1);
    const RoleRef<Role> npc = PlayerPool.getNPCInScreenByID(next);
    ASSERT_TRUE(npc) << next;
    npc->touchevent();
    pass(3);
    EXPECT_TRUE(reads(row["按钮文字"])) << next;
    tap(answer);
    pass(0.3f);
    send_msg_21_27();  // has no effect, because the hero is already in the race
    pass(0.3f);
  }
  ASSERT_TRUE(isOpen("Racing_Rank"));
  EXPECT_TRUE(reads("我的排名"));
  send_msg_21_7(OA_SPRINGRACE);
  pass(1);
  send_msg_21_27();
  pass(1);
  EXPECT_NE(Map_GetNowMapData().nSpecialMark, MapMark::springRace) << "he has run today";
}

TEST_F(SpringRaceTest, WhoeverIsTooSlowSeesWhoHasArrived) {
  // Jumps to the end of the event without visiting any NPC, so the list appears although the hero
  // hasn't finished and has no place in it.
  skipTime(secondsLeft(OA_SPRINGRACE));
  pass(6);
  EXPECT_NE(Map_GetNowMapData().nSpecialMark, MapMark::springRace);
  ASSERT_TRUE(isOpen("Racing_Rank"));
  EXPECT_TRUE(reads("沐晚晴"));
  EXPECT_EQ(text(Tag("own place")), "未入榜");
}

TEST_F(SpringRaceTest, WhoeverIsTakenHomeLeavesTheTalkBehind) {
  PlayerPool.getNPCInScreenByID(firstRaceNpc)->touchevent();
  pass(5);
  ASSERT_TRUE(isOpen("Racing_Mission"));
  send_msg_21_7(OA_SPRINGRACE);
  pass(0.5f);
  EXPECT_NE(Map_GetNowMapData().nSpecialMark, MapMark::springRace);
  EXPECT_FALSE(isOpen("Racing_Mission"));
}

TEST_F(SpringRaceTest, WhoeverComesAfterAllPlacesWithAPrizeGetsNone) {
  // The hero is the last of 101, at index 100 and therefore in place 101, one beyond the prizes.
  // Further down his name moves to index 99, which makes him the hundredth and brings the reward
  // back.
  std::vector<Racer> racers(101, {"过客", 200});
  racers.back().playername = PlayerPool.getHero()->fullname;
  raceEnded(racers);
  EXPECT_EQ(text(Tag("own place")), "101");
  EXPECT_FALSE(shows(Tag("own reward")));
  findScreen("Racing_Rank")->close();
  racers[99].playername = racers.back().playername;
  racers.pop_back();
  raceEnded(racers);
  EXPECT_TRUE(shows(Tag("own reward")));
}

TEST_F(SpringRaceTest, ASkillIsToldForTwoSecondsAndNoOtherMeanwhile) {
  const auto learns = [](int skill) {
    raceSkillLearned(skill);
    return reads("【" + std::string(shownName(skill_table_index(skill, 1)["技能名称ID|SkillNameID"])) + "】");
  };
  EXPECT_TRUE(learns(90001));
  pass(1.5f);
  // A skill told at 1.5 seconds is dropped, not queued: after 2.5 seconds the window is closed,
  // and the same skill has to be told again to appear.
  EXPECT_FALSE(learns(90002));
  pass(1);
  EXPECT_FALSE(isOpen("Racing_SkillLearn"));
  EXPECT_TRUE(learns(90002));
  pass(0.5f);
  const NodeRef words = shown("words");
  // The first taker of a touch on the words must lie outside the UI layer, so the announcement
  // doesn't swallow taps meant for the map.
  EXPECT_FALSE(takersAt(words->screenPoint(words->centre())).front()->isBelow(G_UILayer())) << "he runs on";
}

TEST_F(SpringRaceTest, BeginsForAllAtTheHourOfTheEvent) {
  const TableRow event = mydb_huodong_tbl[OA_SPRINGRACE];
  ASSERT_TRUE(event);
  send_msg_21_7(OA_SPRINGRACE);
  pass(1);
  send_msg_21_27();
  pass(1);
  EXPECT_NE(Map_GetNowMapData().nSpecialMark, MapMark::springRace) << "he has given up";
  constexpr int day = 24 * 3600;
  // The number is 20833 whole days after the epoch, a Friday at midnight UTC. Two days more give
  // Sunday, and subtracting the zone's offset turns that into local midnight.
  const std::int64_t sunday = 1'799'971'200 - eastOfGreenwich() + 2 * day;  // at midnight
  const int starts = presentOpening(OA_SPRINGRACE)->start % day;
  // He joins a minute late on purpose: starttime must be the event's hour, not the moment of
  // joining.
  useTestClock(static_cast<double>(sunday + starts + 60));
  pass(1);
  send_msg_21_27();
  pass(1);
  EXPECT_EQ(SpringRaceInfo->starttime, sunday + starts);
  EXPECT_NEAR(static_cast<double>(SpringRaceInfo->endtime - server.time()), secondsLeft(OA_SPRINGRACE), 1);
}

TEST_F(SpringRaceTest, RunesOnTheWayTeachASkillOnce) {
  pass(11);
  const TableRow rune = mydb_jingsu_shenfu_tbl[1];
  const auto runTo = [&](int x, int y) {
    PlayerPool.getHero()->runByAStar(x, y);
    for (int seconds = 0; seconds < 60 && !PlayerPool.getHero()->stepList.empty(); ++seconds) pass(1);
    pass(1);
  };
  runTo(rune["posx"], rune["posy"]);
  EXPECT_EQ(PlayerPool.getHero()->logicPos, (MapCell{rune["posx"], rune["posy"]}));
  EXPECT_THAT(SpringRaceInfo->runeidTbl, testing::ElementsAre(1));
  ASSERT_EQ(SpringRaceInfo->skills.size(), 1u);
  SpringRaceInfo->skills.clear();
  // Steps two cells aside and back, so that the rune's cell is entered a second time; its number
  // must still stand in the list just once.
  runTo(rune["posx"] + 2, rune["posy"]);
  runTo(rune["posx"], rune["posy"]);
  EXPECT_THAT(SpringRaceInfo->runeidTbl, testing::ElementsAre(1));
}

// Copies the skill table with one row replaced, so that skill 90003 needs a target. The copy is
// written before the world is entered, and the sample window then shows skills without a race.
struct RaceSkills : Client {
  RaceSkills() {
    std::ifstream shipped(RESOURCES "/tables/skill.csv");
    std::string line, table;
    while (std::getline(shipped, line)) {
      // The comma belongs to the comparison: it keeps longer numbers with the same beginning from
      // matching.
      if (line.starts_with("900031,")) line = atSomebody;
      table += line + "\n";
    }
    write("tables/skill.csv", table);
    enterPracticeWorld();
    findScreen("Racing_Skill")->openSample();
  }
  static constexpr char atSomebody[] = "900031,90003,踏雪诀,talent_snow,,,0,0,0,0,1,,,,,1,2,0,,";
};

TEST_F(RaceSkills, OneForAnAreaNeedsNobodyToHit) {
  const NodeRef onArea = findScreen("Racing_Skill")->root()->find("skill1"),
                atSomebody = findScreen("Racing_Skill")->root()->find("skill2");
  atSomebody->tap();
  onArea->tap();
  // Nobody is near, so the skill that needs a target isn't used up and its button stays, while the
  // one for an area goes.
  EXPECT_TRUE(atSomebody->visible());
  EXPECT_FALSE(onArea->visible());
}

TEST_F(RaceSkills, WhatFindsNoPlaceIsLostUntilItIsToldAgain) {
  const NodeRef onArea = findScreen("Racing_Skill")->root()->find("skill1");
  SpringRaceInfo->skills = {90001, 90002, 90003, 10100, 10400};
  raceChanged();
  onArea->tap();
  EXPECT_FALSE(onArea->visible());
  // The tap hid the button but the list still holds the skill, so laying out the buttons again
  // brings it back.
  raceChanged();
  EXPECT_TRUE(onArea->visible());
}

TEST_F(SpringRaceTest, EachSkillIsCastOnceThoughNobodyIsNear) {
  pass(11);
  for (int npc = firstRaceNpc; npc < firstRaceNpc + 4; ++npc) {
    send_msg_21_28(npc);
    pass(0.3f);
    EXPECT_TRUE(reads("恭喜学会技能"));
    // Lets the announcement of this skill run out, because the next one would be dropped while it
    // is still showing.
    pass(2);
    ASSERT_EQ(SpringRaceInfo->skills.size(), 1u);
    const NodeRef skill = findScreen("Racing_Skill")->root()->find("skill0");
    ASSERT_TRUE(skill->visible());
    tap(*skill);
    pass(0.3f);
    EXPECT_FALSE(skill->visible()) << npc;
    // The button disappears right after the tap, but the skill may stay in the list a little
    // longer; it must be gone before the next NPC teaches another.
    pass(6);
    EXPECT_TRUE(SpringRaceInfo->skills.empty());
  }
}

}  // namespace
