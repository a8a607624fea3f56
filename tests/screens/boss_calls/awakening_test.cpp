/*
 * Plays through the event in which points wake bosses, whose chests can then be claimed. Most
 * tests open the event's window in the practice world, change something on the server's side by
 * kills, replies or the clock, and read the window again after a short pass. Kills raise
 * conditions, conditions give points, and points decide which bosses are awake. Other fixtures
 * begin with a new hero, with two runs of the event, or with more bosses than the window has room
 * for.
 */
#include "beginner.h"
#include "player.h"
#include "proto/activities.pb.h"
#include "proto/games.pb.h"
#include "proto/logic.pb.h"
#include "state/activities.h"
#include "state/boss_awakening.h"
#include "state/shop.h"

namespace {

constexpr Tag total = "total", drops = "boss", claimButton = "claim", chest = "chest", dead = "slain", done = "done";

struct Awakening : Client {
  Awakening() {
    enterPracticeWorld();
    send_msg_28_17(ActivityMenu::BossAwaken);
    pass(0.5f);
  }
  // Bosses are numbered from one, as in the event's table, while children are counted from zero.
  // It is static so that tests with another fixture can use it as well.
  static NodeRef boss(int number) {
    return findScreen("Activity_BossAwaken")->root()->find(Tag("bosses"))->children()[number - 1].get();
  }
};

TEST_F(Awakening, PointsWakeTheBosses) {
  EXPECT_EQ(text(total), "390");
  EXPECT_TRUE(boss(1)->find(dead)->visible());
  EXPECT_FALSE(boss(2)->find(dead)->visible());
  EXPECT_TRUE(reads("6/10")) << "the next tier of a condition";
  // A state made by hand replaces that of the practice world: fewer points, the first boss alive
  // again, and one condition past its last tier, which must then be marked as done.
  games::Awakening state;
  state.set_totalpoint(100);
  auto& first = *state.add_bossstateinfos();
  first.set_nindex(1);
  first.set_dead(0);
  auto& all = *state.add_conditioninfos();
  all.set_type(1);
  all.set_curindex(3);
  all.set_val(2000);
  player->reply(state);
  pass(0.1f);
  EXPECT_EQ(text(total), "100");
  EXPECT_FALSE(boss(1)->find(dead)->visible());
  EXPECT_TRUE(shows(done));
}

TEST_F(Awakening, TheWayLeadsToTheLastBossThatIsAwakeAndLives) {
  MapCell ground;
  // Takes the place of the practice server's flight and only notes where the hero wants to go.
  player->on<logic::Fly>([&](const logic::Fly& fly) { ground = {fly.logicpos().x(), fly.logicpos().y()}; });
  tap("前往击杀BOSS");
  pass(1);
  EXPECT_EQ(ground, (MapCell{5, 45})) << "of the third, for which the points suffice";
  EXPECT_FALSE(isOpen("Activity_BossAwaken"));
  send_msg_28_17(ActivityMenu::BossAwaken);
  pass(0.5f);
  games::Awakening all;
  // With 5000 points every threshold is met, so only his level still limits the choice.
  all.set_totalpoint(5000);
  player->reply(all);
  pass(0.1f);
  tap("前往击杀BOSS");
  pass(1);
  EXPECT_EQ(ground, (MapCell{20, 25})) << "of the sixth, since the last two are above his level";
}

TEST_F(Awakening, WhatHeSlaysCounts) {
  constexpr int ghost = 30311, sleeping = 30302;  // the second and the fifth boss
  // Four kills bring the condition from 6/10 to 10. That tier is reached, the next one is shown as
  // 10/30, and the total rises from 390 to 450.
  for (const int monster : {ghost, ghost, ghost, sleeping}) player->slays(monster);
  pass(0.2f);
  EXPECT_TRUE(reads("10/30"));
  EXPECT_EQ(text(total), "450");
  EXPECT_TRUE(boss(2)->find(dead)->visible());
  // He has slain the fifth as well, but it was still asleep for want of points, and such a kill
  // doesn't mark it.
  EXPECT_FALSE(boss(5)->find(dead)->visible());
  // This is 16:00 UTC, which is midnight at UTC+8, so the event passes into its next day here.
  constexpr double midnight = 1'800'028'800, day = 24 * 60 * 60;
  useTestClock(midnight);
  pass(2);
  EXPECT_GE(std::stoi(text(total)), 450) << "the event goes on";
  EXPECT_TRUE(boss(2)->find(dead)->visible());
  // Four days later another run has begun. Its points start anew and lie below even the 390 of the
  // beginning, and the slain bosses live again.
  useTestClock(midnight + 4 * day);
  pass(2);
  EXPECT_LT(std::stoi(text(total)), 390) << "the next one has begun";
  EXPECT_FALSE(boss(2)->find(dead)->visible());
}

TEST_F(Awakening, WhomHeSlaysOpensAChestUnderHisEyes) {
  constexpr int ghost = 30311, missing = 24;  // kills that are missing for the last tier of the boss's condition
  tap(*boss(4)->find(chest));
  ASSERT_FALSE(shown(claimButton)->touchable());
  // The condition stands at 6, and 24 more kills make the 30 of its last tier. The chest's window
  // stays open all the while, so its button has to change by itself.
  for (int kills = 0; kills < missing; ++kills) player->slays(ghost);
  pass(1.5f);
  EXPECT_TRUE(shown(claimButton)->touchable());
}

TEST_F(Awakening, AHeadTellsOfDropsAndAChestIsClaimed) {
  // The head and the chest open the same window. From the head it only previews drops, so it must
  // have no button for claiming.
  tap(*boss(1)->find(drops));
  EXPECT_TRUE(reads("BOSS极品掉落预览"));
  EXPECT_FALSE(shows(claimButton));
  findScreen("BossAwaken_Reward")->close();
  tap(*boss(1)->find(chest));
  EXPECT_TRUE(reads("充值任意金额并成功召唤BOSS即可领取"));
  tap(claimButton);
  pass(0.3f);
  tap(*boss(1)->find(chest));
  EXPECT_FALSE(shows(claimButton)) << "once";
  findScreen("BossAwaken_Reward")->close();
  // The eighth boss is still out of reach: the button is there, but can't be pressed.
  tap(*boss(8)->find(chest));
  EXPECT_FALSE(shown(claimButton)->touchable());
}

TEST_F(Awakening, AChestThatIsOpenLearnsThatItCanBeClaimed) {
  tap(*boss(8)->find(chest));
  ASSERT_FALSE(shown(claimButton)->touchable());
  activities::ActivityDetail told;
  told.set_subid(4601);
  // Bit n - 1 belongs to the chest of boss n, so the eighth chest is 1 << 7, or 128.
  told.set_canawardbit(1 << 7);
  player->reply(told);
  pass(0.1f);
  EXPECT_TRUE(shown(claimButton)->touchable());
}

TEST_F(Awakening, ARechargeFillsTheChestsUnderHisEyes) {
  int asked = 0;
  // Counts the questions instead of answering them. One recharge must lead to one question, not to
  // one in each frame that follows.
  player->on<activities::ActivityDetailRequest>([&](const auto&) { ++asked; });
  logic::HeroRecord richer;
  richer.set_dwzhugold(player->hero.dwzhugold() + 600);
  player->alters(richer);
  pass(2);
  EXPECT_EQ(asked, 1);
}

struct BeginnersAwakening : BeginnersClient {};
TEST_F(BeginnersAwakening, ChestsOpenForWhoeverHasRecharged) {
  constexpr int ghost = 30311;
  begin(0, 85);
  // The points are gathered before the window is opened, so that the recharge is all that the
  // first chest still lacks.
  for (int kills = 0; kills < 100; ++kills) player->slays(ghost);
  send_msg_28_17(ActivityMenu::BossAwaken);
  pass(0.5f);
  ASSERT_GE(std::stoi(text(total)), 100) << "the first boss is awake";
  tap(*Awakening::boss(1)->find(chest));
  EXPECT_FALSE(shown(claimButton)->touchable());
  paymentWanted({9, 30});
  pass(1.5f);
  EXPECT_TRUE(shown(claimButton)->touchable());
}

TEST_F(BeginnersAwakening, ADayOnWhichHeStaysOnlineCountsAsWell) {
  constexpr double midnight = 1'800'028'800;
  // Begins a minute before midnight and lets the day change while he is online. The first day
  // counts one and the second makes it two, without a new login.
  useTestClock(midnight - 60);
  begin(0, 85);
  send_msg_28_17(ActivityMenu::BossAwaken);
  pass(0.5f);
  useTestClock(midnight);
  pass(2);
  EXPECT_EQ(bossAwakening->conditions[8].val, 2);
}

struct NextAwakening : Client {
  // Starts the run with this main entry. The list is sent at once and also given to later
  // questions. The handler keeps a copy of it, because it is called after this function has
  // returned.
  static void run(int mainId) {
    activities::ActivityList list;
    list.set_menu(static_cast<int>(ActivityMenu::BossAwaken));
    auto& row = *list.add_rows();
    row.set_subid(mainId);
    row.set_isopen(true);
    player->on<activities::ActivityListRequest>([list](const auto&) { player->reply(list); });
    player->reply(list);
    pass(0.3f);
  }
};
TEST_F(NextAwakening, HasBossesOfItsOwn) {
  // Two runs of the same type, each with one boss. Their thresholds, 77 and 88, tell which run the
  // window shows.
  writeTable("huodongzhu", "主条目,活动类型|ntype,nActivityType\n1,46,174\n2,46,174\n");
  writeTable("huodongzi", "编号,主条目|mainId,子条目|subId,关键字1|key1,关键字2|key2\n11,1,1,77,30301\n21,2,1,88,30302\n");
  enterPracticeWorld();
  for (const auto& [mainId, threshold] : {std::pair(1, "77"), {2, "88"}}) {
    // In the second round the window of the first run is still open when the next one starts, and
    // it has to close.
    run(mainId);
    EXPECT_FALSE(isOpen("Activity_BossAwaken")) << "that of the one before is over";
    send_msg_28_17(ActivityMenu::BossAwaken);
    pass(0.5f);
    EXPECT_EQ(text("points"), threshold);
  }
}

// Entries beyond the edge of the screen must not push the first ones out of view.
struct MoreBosses : Client {
  MoreBosses() {
    std::ostringstream entries;
    entries << std::ifstream(RESOURCES "/tables/huodongzi.csv").rdbuf();
    // Appends bosses 9 to 12 to a copy of the table. For 9 the row reads 460109,4601,9,,,9000, so
    // the new bosses need more points the higher their number.
    for (int boss = 9; boss <= 12; ++boss) entries << 460'100 + boss << ",4601," << boss << ",,," << boss << "000\n";
    write("tables/huodongzi.csv", entries.str());
    enterPracticeWorld();
    send_msg_28_17(ActivityMenu::BossAwaken);
    pass(0.5f);
  }
};
TEST_F(MoreBosses, ThoseThatThereIsRoomForAreShown) {
  EXPECT_EQ(shown("bosses")->children().size(), 8u);
  tap("前往击杀BOSS");
}

}  // namespace
