/*
 * Opens the list of achievements, claims rewards for single achievements and for the points they
 * add up to, and checks which part of the list is shown afterwards. The player acts as the server:
 * its records can be changed, its handlers replaced and its replies sent at a chosen moment. The
 * tests compare the number of entries before and after an action to tell whether a filter or tab
 * has changed. Time must pass between an action and a check that depends on the answer.
 */
#include "state/achievements.h"

#include "base/red_dots.h"
#include "client.h"
#include "engine/list.h"
#include "player.h"
#include "proto/achievements.pb.h"
#include "state/function_gate.h"
#include "world/roles.h"

namespace {

constexpr int closeSteps = 29992;
constexpr Tag claim = "claim", words = "content", complete = "complete", unfinished = "open", icon = "icon", steps = "steps",
              stepClaim = "claim", points = "points";

// Replaces the table of achievements by a single row, reaching level 30, and has no column for a
// reward. The table is written before the world is entered, so the client meets no other.
struct Operators : Client {
  Operators() {
    writeTable("chengjiu", "编号,类型,子类型|Index,需求值,显示数量,页签,类型名称,成就内容\n1,1,1,30,1,1,成长,人物达到30级\n");
    enterPracticeWorld();
  }
};
TEST_F(Operators, PointsThatNothingRewardsPromiseNothing) {
  FunctionOpen.OpenPanelByFunctionId(features::achievements);
  pass(0.2f);
  EXPECT_TRUE(reads("人物达到30级"));
  EXPECT_FALSE(reads("可领取奖励"));
  EXPECT_FALSE(shows(steps));
}

struct Fame : Client {
  Fame() { enterPracticeWorld(); }
  void open() {
    FunctionOpen.OpenPanelByFunctionId(features::achievements);
    pass(0.2f);
  }
  // Searches by name, depth first, with direct children tried before deeper levels. The result is
  // empty when nothing below has the name.
  static NodeRef named(std::string_view name, const Node& below) {
    if (const NodeRef found = below.childNamed(name)) return found;
    for (const auto& child : below.children())
      if (const NodeRef found = named(name, *child)) return found;
    return {};
  }
  auto entries() { return dynamic_cast<List&>(*shown(Tag("entries"))).count(); }
  // The first wait lets a change of the list settle, so that the count belongs to the rows now
  // shown. The second lets the last rows appear before they are read.
  void toEnd() {
    pass(0.1f);
    List& rows = dynamic_cast<List&>(*shown(Tag("entries")));
    rows.toRow(rows.count() - 1);
    pass(0.1f);
  }
  // Sends news of one kind as the server would. The meaning of count depends on the kind: a number
  // reached, or a set of bits for kinds with separate conditions.
  void tell(int kind, unsigned count, unsigned claimed) {
    fame::Achievements all;
    auto& entry = *all.add_kinds();
    entry.set_kind(kind);
    entry.set_num(count);
    entry.set_finishbit(claimed);
    player->reply(all);
    pass(0.1f);
  }
};

TEST_F(Fame, AClaimPaysAndMovesOn) {
  EXPECT_TRUE(hasRedDot("g_Achievement_MainRedState"));
  open();
  const std::string first = text(words), before = text(points);
  tap(claim);
  pass(0.2f);
  EXPECT_NE(text(words), first);
  EXPECT_EQ(std::stoi(text(points)), std::stoi(before) + 10);
  tap(steps);
  pass(0.1f);
  const std::int64_t gold = PlayerPool.getHero()->dwGold;
  tap(stepClaim);
  pass(0.2f);
  EXPECT_EQ(PlayerPool.getHero()->dwGold, gold + 20'000);
  tap(closeSteps);
}

// Changes the level in the server's record and asks for nothing. Both counts must follow by
// themselves within 5.1 seconds, for instance 1 reincarnation at level 100 and 2 at level 101.
TEST_F(Fame, WhatHeReachesIsToldUnasked) {
  constexpr int ofLevels = 1, ofReincarnations = 2;
  for (const auto& [level, reincarnations] : {std::pair(80u, 0u), {100u, 1u}, {101u, 2u}, {300u, 11u}}) {
    player->character.level = static_cast<int>(level);
    pass(5.1f);
    EXPECT_EQ(achievements->count(ofLevels), level);
    EXPECT_EQ(achievements->count(ofReincarnations), reincarnations) << level;
  }
}

TEST_F(Fame, AfterAClaimTheWholeListIsThere) {
  open();
  const auto all = entries();
  tap(complete);
  pass(0.1f);
  EXPECT_LT(entries(), all);
  tap(claim);
  pass(0.2f);
  EXPECT_EQ(entries(), all);
}

// Claiming for points returns to the tab of the last achievement claimed, not to the tab he is
// looking at. The first round has no such claim and ends with all tabs; the second follows a claim
// among the fights and stays there.
TEST_F(Fame, AClaimForPointsShowsTheTabOfTheLastClaim) {
  open();
  tap(*withWords("战斗", *shown(Tag("tabs"))));
  pass(0.1f);
  const auto ofFights = entries();
  const auto claimForPoints = [this] {
    tap(steps);
    pass(0.1f);
    tap(stepClaim);
    pass(0.2f);
    tap(closeSteps);
    pass(0.1f);
  };
  claimForPoints();
  EXPECT_GT(entries(), ofFights) << "he has claimed no achievement yet, so it shows all tabs";
  tap(*withWords("战斗", *shown(Tag("tabs"))));
  pass(0.1f);
  tap(claim);
  pass(0.2f);
  claimForPoints();
  EXPECT_EQ(entries(), ofFights);
}

TEST_F(Fame, ARefusedClaimLeavesTheListAsItIs) {
  // The refusal takes the place of the usual answer. The move back to the whole list belongs to a
  // successful claim, so the chosen part must stay.
  player->on<fame::ClaimAchievement>([](const auto&) { return Refusal::bagFull; });
  open();
  tap(complete);
  pass(0.1f);
  const auto those = entries();
  tap(claim);
  pass(0.2f);
  EXPECT_EQ(entries(), those);
}

TEST_F(Fame, ALateAnswerLeavesThePartThatHeHasTurnedTo) {
  // The handler sends no list, so the answer is still due when he turns to another part. The reply
  // further down delivers it late, and it must not move him away.
  player->on<fame::ClaimAchievement>([](const auto&) {});
  open();
  tap(complete);
  pass(0.1f);
  tap(claim);
  pass(0.2f);
  tap(unfinished);
  pass(0.1f);
  const auto those = entries();
  player->reply(fame::Achievements());
  pass(0.2f);
  EXPECT_EQ(entries(), those);
}

// Row 29 is hidden. It is the first of kind 38, whose conditions are bits from 1 on.
TEST_F(Fame, WhatIsHiddenShowsOnceItIsMet) {
  constexpr int conditions = 38;
  constexpr const char* secret = "在荒野独自击败同级首领";
  open();
  tap(*withWords("战斗", *shown(Tag("tabs"))));
  pass(0.1f);
  tap(unfinished);
  toEnd();
  EXPECT_FALSE(reads(secret));
  tell(conditions, 0b100, 0);
  tap(complete);
  toEnd();
  EXPECT_FALSE(reads(secret)) << "another one's bit";
  // Bit 1 is the condition of the hidden row, so 0b010 reveals it, while 0b100 above sets bit 2,
  // which belongs to another row.
  tell(conditions, 0b010, 0);
  toEnd();
  EXPECT_TRUE(reads(secret));
}

TEST_F(Fame, TheIconNeedsAnAchievement) {
  // The icon beside his name belongs to the map and not to the screen, so it is searched for
  // there.
  const NodeRef besideHisName = named("fame", G_MapLayer());
  ASSERT_TRUE(besideHisName && besideHisName->visible());
  open();
  tap(icon);
  // Read before any time has passed: the client switches at once, and the answer that follows must
  // not undo it.
  EXPECT_FALSE(achievements->showsIcon()) << "he needn't wait for the server";
  pass(0.2f);
  EXPECT_FALSE(achievements->showsIcon());
  EXPECT_FALSE(besideHisName->visible());
  // Changes the client's own value to a level at which the icon is not yet earned, so the tap
  // brings a message.
  achievements->accomplishmentlevel = 1;
  tap(icon);
  EXPECT_TRUE(reads("未激活成就图标"));
}

}  // namespace
