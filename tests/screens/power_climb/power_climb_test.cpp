/*
 * Plays an activity in which the quests of several days pay points, and points open chests. Tests
 * tap the screen, let the player slay bosses or send replies as the server would, then compare the
 * client's powerClimb with what is written on the screen. Time has to pass after an action before
 * its result can be read. One test needs no world at all and checks the quest and chest tables
 * against each other.
 */
#include "state/power_climb.h"

#include "client.h"
#include "engine/list.h"
#include "player.h"
#include "proto/games.pb.h"
#include "state/activities.h"

namespace {

constexpr Tag points = "points", act = "act", firstChest = "chest1", thirdChest = "chest3", claimChest = "claim";

struct Climb : Client {
  Climb() {
    enterPracticeWorld();
    send_msg_28_17(ActivityMenu::FightClimb);
    pass(0.5f);
  }
  // Days count from 1 and rows of the list from 0, so day 3 is row 2.
  void choose(int day) {
    tap(*findScreen("Activity_FightClimb")->root()->find<List>("days")->at(day - 1)->find("day"));
    pass(0.1f);
  }
};

// Has no constructor that opens the activity, so the dots must come from the login itself.
struct ClimbIcons : Client {};
TEST_F(ClimbIcons, HaveTheirDotsFromTheLoginOn) {
  enterPracticeWorld();
  pass(0.5f);
  for (const ActivityMenu menu : {ActivityMenu::FightClimb, ActivityMenu::FightClimb_Open})
    EXPECT_TRUE(ActivityInfo->hasDot(menu));
  for (const int dot : {37703, 48470}) EXPECT_TRUE(findScreen("TopBar")->root()->find(dot)->visible()) << dot;
}

// Adds up the points of all quests in a table and compares the sum with each chest of its partner
// table. A chest that costs more than the sum could never be opened.
TEST_F(Client, WhoDoesAllQuestsOfAClimbOpensEveryChest) {
  const Table tables[][2] = {{Table("panshengquest"), Table("panshengreward")},
                             {Table("panshengquest2"), Table("panshengreward2")}};
  for (const auto& [quests, chests] : tables) {
    int points = 0;
    for (const TableRow quest : quests) points += static_cast<int>(quest["增加参与度"]);
    for (const TableRow chest : chests) EXPECT_GE(points, chest["点数"]) << chest.key();
  }
}

TEST_F(Climb, AQuestPaysPointsAndPointsOpenChests) {
  const int before = powerClimb->nPoint;
  EXPECT_EQ(text(points), std::to_string(before));
  tap(act);
  pass(0.2f);
  EXPECT_GT(powerClimb->nPoint, before);
  tap(firstChest);
  EXPECT_FALSE(shown(claimChest)->touchable()) << "it has been claimed";
  findScreen("Common_GetRewardTips")->close();
  tap(thirdChest);
  EXPECT_FALSE(shown(claimChest)->touchable()) << "it is far away";
}

TEST_F(Climb, QuestsFollowWhatHeDoes) {
  constexpr int dungeons = 14, bosses = 15, boss = 30201;
  const int before = powerClimb->quests[bosses].nCount;
  EXPECT_TRUE(reads("已完成：" + std::to_string(before) + "/9"));
  player->slays(boss);
  pass(1.1f);
  EXPECT_TRUE(reads("已完成：" + std::to_string(before + 1) + "/9"));
  // One boss is already slain above, so 9 - before - 1 remain. With 2 at the start that makes 6
  // more.
  for (int left = 9 - before - 1; left > 0; --left) player->slays(boss);
  pass(1.1f);
  EXPECT_EQ(powerClimb->quests[bosses].nStat, PowerClimb::finished);
  send_msg_2_178(bosses);
  pass(0.2f);
  EXPECT_EQ(powerClimb->quests[bosses].nStat, PowerClimb::claimed);
  // Slaying bosses counts for the boss quest, and its neighbour must not move.
  EXPECT_EQ(powerClimb->quests[dungeons].nStat, PowerClimb::running);
}

TEST_F(Climb, DaysThatAreOverOrToComeCantBePlayed) {
  choose(1);
  EXPECT_TRUE(reads("已过期"));
  EXPECT_TRUE(reads("已完成"));
  choose(5);
  EXPECT_FALSE(shown(act)->touchable());
  choose(3);
  EXPECT_TRUE(reads("快速完成"));
}

// Today is day 3, so day 4 is closed until the clock moves on by 24 hours. The open screen has to
// notice this by itself, and the points stay.
TEST_F(Climb, GoesOnPastMidnight) {
  const int points = powerClimb->nPoint;
  choose(4);
  EXPECT_FALSE(shown(act)->touchable());
  useTestClock(1'800'000'000 + 24 * 60 * 60);
  pass(2);
  EXPECT_TRUE(shown(act)->touchable());
  EXPECT_EQ(powerClimb->nPoint, points);
}

TEST_F(Climb, EachDayBeginsWithItsFirstQuest) {
  choose(3);
  const auto quests = findScreen("Activity_FightClimb")->root()->find<List>("quests");
  quests->toEnd();
  // A reply without quests is still news and refreshes the screen. It must not scroll the list
  // back, while choosing another day must.
  player->reply(games::PowerClimb());
  pass(0.1f);
  EXPECT_TRUE(quests->atEnd()) << "news of the same day";
  choose(4);
  EXPECT_TRUE(quests->atStart());
}

// The number of quests in a message decides its meaning: one updates its own entry, and more than
// one is the complete list.
TEST_F(Climb, ASingleQuestChangesAloneAndAListReplacesAll) {
  games::PowerClimb change;
  auto& quest = *change.add_quests();
  quest.set_nindex(2);
  quest.set_nstat(1);
  const std::size_t known = powerClimb->quests.size();
  player->reply(change);
  pass(0.1f);
  EXPECT_EQ(powerClimb->quests.size(), known);
  EXPECT_EQ(powerClimb->quests[2].nStat, PowerClimb::finished);
  // The message still holds quest 2 and now has two entries, so it replaces everything known
  // before.
  change.add_quests()->set_nindex(3);
  player->reply(change);
  pass(0.1f);
  EXPECT_EQ(powerClimb->quests.size(), 2u);
}

}  // namespace
