// The pages on which the hero grows: what they show, their prices, and their results.
#include <limits>

#include "base/globals.h"
#include "base/levels.h"
#include "base/per_login.h"
#include "base/red_dots.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "growing.h"
#include "practice/belongings.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "screens/cultivation.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/level_beads.h"
#include "slow_line.h"
#include "state/companions.h"
#include "state/cultivation.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/magic_circles.h"
#include "state/merit_shop.h"
#include "state/peak.h"
#include "state/powers.h"
#include "state/protection.h"
#include "state/session.h"
#include "world/after_image.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Drives the pages on which the hero grows, from the price they show to the answer of the practice
// server. A test gives a feature its levels with set(), opens the page and asks for a step with
// grow(); the answer changes the client's levels and the page is drawn anew. Levels exist twice:
// levelsOf(*player, feature) is the server's copy, levelsOf(function) the client's, and
// tellGrown() sends the former to the latter. Fighting strength likewise comes from the server, so
// tests call tellStrength() after preparing levels and before measuring a gain. Gamble adds a slow
// line for attempts that may fail, and OtherPrayers brings a table of its own.
class Growth : public Grower {
 protected:
  // The cast to a reference throws if the tag names something other than a label, so a wrong tag
  // ends the test instead of yielding an empty text.
  std::string panelText(Tag tag) { return dynamic_cast<Label&>(*inPanel(tag)).text(); }
  // Returns whether an effect plays on a bead of the ring.
  bool playing(int bead, std::string_view effect) {
    return bool(beadOf(findScreen("NeiGongMain")->root()->find(Tag("art")), bead)->childNamed(effect));
  }
  // Takes the way by function number, whereas tests that push openSample() name the screen itself.
  void open(const Growing& feature) {
    FunctionOpen.OpenPanelByFunctionId(feature.rules.function);
    pass(0.1f);
  }
};

TEST_F(Growth, AStepTakesItsPriceAndRaisesTheLevel) {
  struct Case {
    const Growing& feature;
    int pays;
    const char* screen;
  };
  for (const auto& [feature, pays, screen] :
       {Case{innerPower, GRT_NEIGONG, "NeiGongMain"}, Case{reincarnation, GRT_SOUL, "Reincarnation"},
        Case{dragonSoul, GRT_LONGHUN, "DragonSoul"}, Case{gems, GRT_GEMRES, "GEM"}, Case{battlePatterns, 801041, "FiveLines"},
        Case{holyPrayer, 803101, "HolyBless"}, Case{divineProtection, 803301, "GodBlessPage"}}) {
    SCOPED_TRACE(screen);
    PushUI(findScreen(screen)->openSample());
    pass(0.1f);
    const int level = feature.level();
    // Costs and holdings are read before the step, because afterwards costs() speaks of the next
    // level. The copy also has to outlive price, which points into it.
    const std::vector<Cost> costs = feature.costs();
    const auto price = std::ranges::find(costs, pays, &Cost::item);
    ASSERT_NE(price, costs.end());
    const std::int64_t held = heldOf(pays);
    grow();
    EXPECT_EQ(feature.level(), level + 1);
    EXPECT_EQ(heldOf(pays), held - price->needed);
    findScreen(screen)->close();
  }
}

TEST_F(Growth, EachPanelStandsInTheMiddleOfItsPlace) {
  for (const char* screen :
       {"Mounts",          "FightSoul",     "FashionMain",  "Partner_Main",    "RoleKingCast",    "EquipFuse",
        "PeakWaking_Main", "Peak_Main",     "Fazhen_Main",  "GodSoldier_Main", "RisingStar_Main", "KingForge_Main",
        "Government",      "GEM",           "NeiGongMain",  "DragonSoul",      "Bless",           "HolyBless",
        "JingMaiMain",     "Reincarnation", "GodBlessPage", "FiveLines"}) {
    SCOPED_TRACE(screen);
    PushUI(findScreen(screen)->openSample());
    pass(0.1f);
    // The panel's content hangs two levels below the place that was reserved for it on the page.
    const NodeRef all = inPanel("all"), place(all->parent()->parent());
    // The space above is what remains of the place's height. In a place 400 high, content 360 high
    // that starts 20 above the bottom leaves 400 - 360 - 20 = 20, so it is centred.
    const float below = all->screenPoint({}).y - place->screenPoint({}).y,
                above = place->size().height - all->size().height - below;
    EXPECT_NEAR(above, below, 1);
    EXPECT_GE(below, 8);
    findScreen(screen)->close();
  }
}

TEST_F(Growth, EightAttributesHaveRoomAboveTheLinkBelowTheButton) {
  const Widgets page("时装");
  GrowthPanel panel(page, Tag("growth"), {.act = "突破"}, [] {});
  Attributes now, next;
  // Eight different types make eight rows, which is checked below before their height is compared.
  for (const int type : {1, 4, 5, 6, 7, 8, 9, 10}) {
    now[type] = 100;
    next[type] = 200;
  }
  panel.draw({.now = "一阶", .next = "二阶", .gives = now, .then = next, .costs = {{GRT_GOLD, 5}}, .hint = "如何获得"});
  const NodeRef place = page.widget("growth"), hint = panel.widget("hint"), rows = panel.widget("attributes");
  EXPECT_GE(hint->screenPoint({}).y, place->screenPoint({}).y + 8);
  const auto& list = dynamic_cast<List&>(*rows);
  ASSERT_EQ(list.count(), 8);
  // The visible height must hold the whole content, or the last rows could be reached by scrolling
  // alone.
  EXPECT_GE(list.size().height, list.content().size().height);
}

TEST_F(Growth, AllNextValuesFadeInAndOutTogether) {
  PushUI(findScreen("RisingStar_Main")->openSample());
  pass(0.4f);
  tap("衣服");  // has more attributes than the weapon
  pass(0.4f);
  const auto& rows = dynamic_cast<List&>(*inPanel("attributes"));
  // With a single row the loop below would compare nothing and still pass.
  ASSERT_GT(rows.count(), 1);
  // No time passes between the comparisons, so differing opacities would mean that the rows fade
  // out of step.
  for (int i = 1; i < rows.count(); ++i) EXPECT_EQ(rows.at(i)->find("next")->opacity(), rows.at(0)->find("next")->opacity());
}

TEST_F(Growth, WhatCostsNothingHasNoPrice) {
  const Widgets page("时装");
  GrowthPanel panel(page, Tag("growth"), {.act = "突破"}, [] {});
  // The talent points cost 0 and the last entry names no item, so both are dropped. The gold moves
  // up from second to first place, and the other two icons stay hidden.
  panel.draw({.now = "一阶", .next = "二阶", .then = Attributes(), .costs = {{GRT_TALENTPOINT, 0}, {GRT_GOLD, 5}, {0, 0}}});
  EXPECT_THAT(panel.widget<Label>("cost1")->text(), testing::EndsWith("/5"));
  EXPECT_FALSE(panel.widget("icon2")->visible());
  EXPECT_FALSE(panel.widget("icon3")->visible());
}

TEST_F(Growth, WhatIsShortLeadsToMoreOfIt) {
  // Tells the client that he holds none of what the step costs. The step must then leave the level
  // alone and open the item's window instead.
  equipment::Resources none;
  (*none.mutable_held())[GRT_NEIGONG] = 0;
  player->reply(none);
  open(innerPower);
  const int level = innerPower.level();
  EXPECT_FALSE(hasRedDot("g_NeiGongMainStatus"));
  grow();
  EXPECT_EQ(innerPower.level(), level);
  EXPECT_TRUE(reads("内功经验")) << "the item's window, with the ways to it";
}

TEST_F(Growth, AtTheTopThereIsNothingToPay) {
  open(innerPower);
  set(innerPower, {{0, innerPower.highest()}});
  EXPECT_TRUE(inPanel("full")->onScreen());
  EXPECT_FALSE(inPanel("act")->onScreen());
  EXPECT_FALSE(inPanel("next")->onScreen());
  EXPECT_FALSE(innerPower.canGrow());
}

TEST_F(Growth, HeSeesWhatHeHasAlsoWhileNoStepCostsIt) {
  Levels full;
  // Asks for the highest level socket by socket, so that no gem has a step left that could cost
  // something.
  for (int gem = 0; gem < gemSockets; ++gem) full[gem] = gems.highest(gem);
  struct Case {
    const Growing& feature;
    Levels levels;
    Tag line;
    // Gold applies unless a case names another item, as the holy prayer does.
    int item = GRT_GOLD;
  };
  for (const auto& [feature, levels, line, item] : {Case{mounts, {{0, 30}, {brokenThrough, 20}}, "cost2"},
                                                    {fashion, {{0, 1}}, "cost1"},
                                                    {gems, full, "cost1"},
                                                    {innerPower, {{0, innerPower.highest()}}, "cost1"},
                                                    {holyPrayer, {{0, 3}}, "cost2", items::holyPearl}}) {
    SCOPED_TRACE(feature.rules.function);
    set(feature, levels);
    open(feature);
    EXPECT_EQ(panelText(line), FormatPayNum(static_cast<double>(heldOf(item))));
  }
  // The page of the last case is still open, and its icon must lead to the item's window although
  // no step costs that item now.
  inPanel("icon1")->children()[0]->tap();
  EXPECT_TRUE(isOpen("BagItem_GainAll"));
}

TEST_F(Growth, TheNextLevelIsCalledByItsNameOnlyWhileThatIsNew) {
  struct Case {
    const Growing& feature;
    int level;
    const char* next;
  };
  // A step that stays within a stage is called by its numbers, and one that enters a new stage by
  // the stage's name. From 29 a mount reaches the tenth star of its third stage; from 30 it
  // becomes "逐影".
  for (const auto& [feature, level, next] : {Case{mounts, 29, "3阶10星"},
                                             {mounts, 30, "逐影"},
                                             {fightSoul, 0, "1阶1星"},
                                             {fightSoul, 10, "白虎"},
                                             {fashion, 1, "霓裳羽衣"},
                                             {fashion, 2, "1阶2星"}}) {
    set(feature, {{0, level}, {brokenThrough, level}});
    open(feature);
    EXPECT_EQ(panelText("next"), next);
  }
}

// The server may know more levels than the client's tables.
TEST_F(Growth, ALevelThatTheTableLacksCountsAsTheHighestThatItKnows) {
  for (const Growing* feature : {&innerPower, &dragonSoul, &mounts, &partner}) {
    SCOPED_TRACE(feature->rules.function);
    const int top = feature->highest();
    set(*feature, {{0, top}, {pills, 2}});
    open(*feature);
    // What the page shows at the table's last level is the measure for the levels beyond it, which
    // must look and count just the same.
    const std::string power = panelText("power"), now = panelText("now");
    const Attributes total = feature->total();
    // Two levels too many test the plain case. The greatest int tests the limit, where reckoning
    // with one level more would overflow.
    for (const int told : {top + 2, std::numeric_limits<int>::max()}) {
      set(*feature, {{0, told}, {pills, 2}, {brokenThrough, told}});
      EXPECT_EQ(panelText("power"), power);
      EXPECT_EQ(panelText("now"), now);
      EXPECT_EQ(feature->total(), total);
      EXPECT_TRUE(inPanel("full")->onScreen());
    }
    // The features open different screens, so this closes them by layer instead of by name and
    // spares those on the HUD.
    for (SlotBase* screen : screens())
      if (screen->root() && screen->root()->parent() != &G_HudLayer()) screen->close();
  }
}

// As the first base, OnSlowLine is set up before Growth and torn down after it, so the line
// outlives the client that uses it.
class Gamble : OnSlowLine, public Growth {
 protected:
  // Opens a page for attempts, with a server on which no attempt succeeds.
  template <class Request>
  void begin(const char* screen, const Growing& feature, const Levels& levels) {
    // The page opens on a fast line. A test that wants a delay has to set it after begin().
    SlowLine::seconds = 0;
    attempts = 0;
    set(feature, levels);
    // Counts the requests that reach the server and answers with unchanged levels and a refusal.
    // The feature is captured by reference, so it has to live as long as the handler.
    player->on<Request>([this, &feature](const Request&) {
      ++attempts;
      tellGrown(*player, feature, Refusal::attemptFailed);
    });
    PushUI(findScreen(screen)->openSample());
    pass(1);
    // Keeps the place on the screen instead of the button's node, so that a later touch lands
    // where a finger would, whatever the page has drawn there by then.
    button = inPanel("act")->screenPoint(inPanel("act")->centre());
  }
  int attempts = 0;
  Vec2 button;
};

TEST_F(Gamble, HeSeesWhatAStarHasCostBeforeHePaysForTheNext) {
  for (const double late : {0., 1.2, 7.}) {
    SCOPED_TRACE(testing::Message() << "on a line of " << late << " s");
    begin<equipment::StarUp>("RisingStar_Main", stars, {{0, 12}});
    SlowLine::seconds = late;
    touch(button);
    // Waits up to ten seconds, frame by frame, for the request to reach the server. The taps that
    // follow are thus timed from its arrival and not from the touch.
    for (int frame = 0; frame < 600 && !attempts; ++frame) passFrame(1 / 60.f);
    // Both taps must be lost. On a line without delay the answer is there before the first of
    // them, so the button has to stay deaf for a moment after a result as well as before it.
    for (int taps = 0; taps < 2; ++taps) {
      pass(0.3f);
      touch(button);
    }
    pass(static_cast<float>(late) + 1);
    // A second after the answer was due, there has still been one attempt, and the next touch must
    // count again.
    EXPECT_EQ(attempts, 1);
    touch(button);
    pass(static_cast<float>(late) + 0.2f);
    EXPECT_EQ(attempts, 2);
  }
}

TEST_F(Gamble, FollowsNoSureStepByADoubleTap) {
  // Provides for more than one step, so that a second payment would be possible and a shortage
  // can't hide it.
  reward(*player, {{803470, 20}, {GRT_PEAKEXP, 99'000}});
  alter(*player, [](PracticeCharacter& character) { character.experience = 90'000'000; });
  set(peakLevel, {{0, 28}});
  PushUI(findScreen("Peak_Main")->openSample());
  pass(1);
  tap(Tag("certain"));
  ASSERT_TRUE(reads("100%"));
  // Hides the fixture's member of the same name, which begin() would have set and this test
  // doesn't use.
  const Vec2 button = inPanel("act")->screenPoint(inPanel("act")->centre());
  const std::int64_t had = player->character.experience;
  touch(button);
  pass(0.25f);
  // The first step's price is what is gone after a quarter of a second. The second touch must
  // leave that sum as it is.
  const std::int64_t paid = had - player->character.experience;
  EXPECT_EQ(peakLevel.level(), 29);
  touch(button);
  pass(0.3f);
  EXPECT_EQ(had - player->character.experience, paid);
}

TEST_F(Growth, TheHerosLevelMayHoldAStepBack) {
  open(reincarnation);
  set(reincarnation, {{0, 30}});
  // At step 30 the button names the level that he has to reach first, and pressing it changes
  // nothing. At step 12 it offers the next step.
  EXPECT_TRUE(reads("达到", *inPanel("act")));
  grow();
  EXPECT_EQ(reincarnation.level(), 30);
  set(reincarnation, {{0, 12}});
  EXPECT_TRUE(reads("转生", *inPanel("act")));
  EXPECT_EQ(panelText("now"), "玄武·三重");
  EXPECT_EQ(panelText("next"), "1转 圆满");
}

TEST_F(Growth, BeforeTheFirstBreakthroughNoNameContradictsTheHerosLevel) {
  // The hero's level already reads as part of the first turn, although no breakthrough has been
  // made. The page therefore names neither the present step nor the next one.
  ASSERT_THAT(ReincarnationInfo.getShowLv(PlayerPool.getHero()->dwLevel).text, testing::StartsWith("1转"));
  set(reincarnation, {{0, 0}});
  open(reincarnation);
  EXPECT_EQ(panelText("now"), "");
  EXPECT_FALSE(inPanel("next")->visible());
}

TEST_F(Growth, AWholeTurnTakesItsTime) {
  open(reincarnation);
  set(reincarnation, {{0, 12}});
  grow();
  // Step 13 completes the first turn, so the ring is replaced instead of merely lighting another
  // bead.
  ASSERT_EQ(reincarnation.level(), 13);
  EXPECT_FALSE(inPanel("act")->touchable()) << "the ring is still falling";
  // Looks the bead up anew at each call, because the ring is rebuilt in the meantime.
  const auto bead = [] { return beadOf(findScreen("Reincarnation")->root()->find(Tag("art")), 4); };
  pass(0.4f);
  EXPECT_EQ(bead()->scale().x, 0);
  // That makes 2.1 seconds since the step. The button works again by now, while the new beads may
  // still take another second to unfold.
  pass(1.7f);
  EXPECT_TRUE(inPanel("act")->touchable());
  pass(1);
  EXPECT_EQ(bead()->scale().x, 1) << "another ring has unfolded";
  EXPECT_EQ(bead()->opacity(), 255);
  const Node& beasts = *shown(Tag("skills"));
  // The beasts show +1 from the finished turn. At step 16, three steps into the next turn, the
  // first of them shows +2.
  EXPECT_TRUE(reads("+1", beasts));
  EXPECT_FALSE(reads("+2", beasts)) << "no beast has grown in this turn yet";
  set(reincarnation, {{0, 16}});
  EXPECT_TRUE(reads("+2", beasts));
}

TEST_F(Growth, TheBeadThatIsReachedFlashesWhileThePageIsDrawnAnew) {
  open(innerPower);
  set(innerPower, {{0, 3}});
  // Beads count from 0, so at level 3 the bead with index 3 is the next to be reached. Effect
  // 45051 marks this next bead, and 45077 one that has been reached.
  EXPECT_TRUE(playing(3, "glow 45051")) << "the next one beckons";
  grow();
  ASSERT_EQ(innerPower.level(), 4);
  // Makes the page draw itself again in the middle of the flash, which must neither cut the effect
  // short nor bring back the old mark.
  itemsChanged();
  EXPECT_TRUE(playing(3, "success"));
  EXPECT_TRUE(playing(3, "glow 45077"));
  EXPECT_FALSE(playing(3, "glow 45051"));
  EXPECT_TRUE(playing(4, "glow 45051"));
  pass(1);
  EXPECT_FALSE(playing(3, "success"));
}

TEST_F(Growth, AStageOfInnerPowerShinesBeforeTheNextOneBegins) {
  open(innerPower);
  set(innerPower, {{0, 9}});
  grow();
  ASSERT_EQ(innerPower.level(), 10);
  // Level 10 fills the ten beads of a stage. They stay lit for a while, the last one with an
  // effect of its own, before the ring is emptied for the next stage.
  EXPECT_TRUE(playing(0, "glow 45077"));
  EXPECT_TRUE(playing(9, "glow 45076"));
  // Meanwhile, the lines between the beads flash.
  const NodeRef fires = findScreen("NeiGongMain")->root()->find(Tag("art"))->childNamed("fires");
  // The two start at the opposite ends of the range, so the first sample replaces both. Twenty
  // samples over one second then show how far the opacity swings.
  int least = 255, most = 0;
  for (int i = 0; i < 20; ++i) {
    pass(0.05f);
    least = std::min(least, fires->children().back()->opacity());
    most = std::max(most, fires->children().back()->opacity());
  }
  EXPECT_LT(least, 80);
  EXPECT_GT(most, 175);
  pass(2);
  EXPECT_EQ(fires->children().back()->opacity(), 0);
  EXPECT_TRUE(playing(0, "glow 45051"));
  EXPECT_FALSE(playing(9, "glow 45076"));
}

TEST_F(Growth, TheCoreGemOpensWithThirtyLevelsAroundIt) {
  constexpr int core = 3;
  // Writes the client's levels directly, since canGrow() needs no answer from the server. With a
  // third gem at 9 the sum is 10 + 10 + 9 = 29, one short of what opens the core.
  const auto tell = [&](int third) { levelsOf(gems.rules.function) = {{0, 10}, {1, 10}, {2, third}}; };
  tell(9);
  EXPECT_FALSE(gems.canGrow(core));
  tell(10);
  EXPECT_TRUE(gems.canGrow(core));
}

TEST_F(Growth, TheGemThatHasGrownIsCelebratedWhereverHeLooks) {
  set(gems, {{0, 1}});
  PushUI(findScreen("GEM")->openSample());
  pass(0.5f);
  const NodeRef sockets = shown("sockets");
  // The step is asked for the first gem, and the second is chosen while the answer is under way.
  // The flash must go to the gem that has grown, not to the chosen one.
  tap(Tag("act"));
  tap(*sockets->children()[1]);  // before the answer arrives
  pass(0.3f);
  ASSERT_EQ(gems.level(0), 2);
  EXPECT_TRUE(sockets->children()[0]->childNamed("success"));
  EXPECT_FALSE(sockets->children()[1]->childNamed("success"));
}

TEST_F(Growth, TheBonusOfAllGemsStaysUntilHeLooksAtAnotherOrRaisesOne) {
  // Static, so that the lambdas can use it without capturing it.
  static constexpr Tag bonus = "bonus";
  const auto toAnother = [this] { shown("positions")->children()[1]->find("place")->tap(); };
  const auto again = [this] { tap(bonus); };
  const auto raise = [this] { grow(); };
  open(gems);
  // Each way of leaving the bonus starts from the same state, because the one before it has to
  // have closed the bonus.
  for (const std::function<void()>& away : {std::function<void()>(toAnother), {again}, {raise}}) {
    tap(bonus);
    EXPECT_FALSE(shown(bonus)->touchable()) << "while it slides";
    pass(1.1f);
    EXPECT_TRUE(reads("您的宝石总阶数"));
    away();
    pass(1.3f);
    EXPECT_FALSE(reads("您的宝石总阶数"));
  }
}

TEST_F(Growth, MeridiansFillAttemptByAttempt) {
  constexpr Tag automatic = "by itself";
  set(meridians, {{0, 0}, {gathered, 0}});
  open(meridians);
  tap(automatic);
  // Attempts need not fill the level in a fixed time, so this waits until it rises and gives up
  // after 30 seconds.
  for (int seconds = 0; seconds < 30 && meridians.level() == 0; ++seconds) pass(1);
  EXPECT_GT(meridians.level(), 0);
  tap(automatic);
  // Lets an attempt that was already under way be paid before the holdings are read. After that, a
  // whole second must cost nothing.
  pass(0.3f);
  const std::int64_t held = heldOf(GRT_ZHENQI);
  pass(1);
  EXPECT_EQ(heldOf(GRT_ZHENQI), held);

  // What is short here is a strength and not an item from the bag, so the page leads to the pill
  // that brings it.
  equipment::Resources none;
  (*none.mutable_held())[GRT_ZHENQI] = 0;
  player->reply(none);
  pass(0.1f);
  grow();
  EXPECT_TRUE(reads("真气丹")) << "the pill that brings more, with the ways to it";
}

TEST_F(Growth, AnAttemptCountsOnceWhereTheServerSaysNothingElse) {
  open(meridians);
  // Forgets the multiplier, as if the server had told none. The gain in progress must then read as
  // the table's plain value and not as nothing.
  levelsOf(meridians.rules.function).erase(attemptMultiplier);
  equipment::Grown grown;
  grown.set_function(equipment::MERIDIANS);
  (*grown.mutable_progress())[0] = 72;
  player->reply(grown);
  pass(0.1f);
  EXPECT_TRUE(reads("进度+" + meridians.next()["每次升级增加进度"]));
}

TEST_F(Growth, AttemptsThatRunOutOfTheirPriceLeadToMoreOfIt) {
  constexpr Tag automatic = "by itself";
  set(meridians, {{0, 0}, {gathered, 0}});
  const std::int64_t price = meridians.costs().at(0).needed;
  alter(*player, [price](PracticeCharacter& character) {
    // Takes away everything but two prices, so exactly two attempts can be paid. The :: reaches
    // the free function, because the fixture has a held() of its own.
    take(character, {GRT_ZHENQI, static_cast<int>(::held(character, GRT_ZHENQI) - 2 * price)});
  });
  pass(0.1f);
  open(meridians);
  tap(automatic);
  EXPECT_TRUE(reads("取消自动"));
  // Two seconds are enough for both attempts. Then the button must offer the automatic mode again
  // by itself, without another tap.
  pass(2);
  EXPECT_LT(heldOf(GRT_ZHENQI), price);
  EXPECT_TRUE(reads("自动冲脉"));
  EXPECT_TRUE(reads("真气丹")) << "the pill that brings more, with the ways to it";
}

TEST_F(Growth, LuckStaysWhenItsProgressFalls) {
  open(luck);
  set(luck, {{0, 5}, {1, 0}, {2, 6}, {3, 0}});
  // The value follows entry 2, the highest level so far, while the level shown beside it is entry
  // 0. Hence +6 next to "5级".
  EXPECT_EQ(panelText("now"), "幸运值+6");
  EXPECT_TRUE(reads("5级"));
  set(luck, {{0, 7}, {2, 6}});  // the message with the new highest level may come later
  // The greater of the two entries counts, so a highest level that lags behind can't lower the
  // value: 7 against 6 gives 7.
  EXPECT_EQ(panelText("now"), "幸运值+7");
  set(luck, {{0, 7}, {2, 12}});
  EXPECT_EQ(panelText("now"), "幸运值+9") << "the most that the table knows of";
}

TEST_F(Growth, ASalaryIsPaidOnceADayAndOnlyWithoutAPromotionInReach) {
  constexpr Tag salary = "salary", cancel = "no";
  open(officialRank);
  set(officialRank, {{0, 0}, {historyPoints, 1000}});
  // With 1000 points and rank 0 a promotion is in reach, so the page asks first. Declining must
  // not use up the day's salary.
  tap(salary);
  EXPECT_TRUE(reads("检测到您当前还可以"));
  tap(cancel);
  EXPECT_EQ(officialRank.level(salaryClaimed), 0);
  set(officialRank, {{0, 1}, {historyPoints, 1000}});
  // At rank 1 the same 1000 points don't suffice for another promotion, so the salary is paid
  // without a question.
  const std::int64_t ingots = heldOf(GRT_YB);
  tap(salary);
  pass(0.2f);
  EXPECT_EQ(heldOf(GRT_YB), ingots + 20);
  EXPECT_FALSE(shown(salary)->touchable());
}

// This is true for players who log in on the next day, and for those who play past midnight.
TEST_F(Growth, TomorrowThereIsAnotherSalaryAndTheMeritShopIsFullAgain) {
  const int goods = TableIndex(mydb_zhenbaoge_tbl, {"排序|theindex"})(1).key();
  // Leaves the game and comes back with the same practice player. What the client still knows
  // afterwards has been told by the server anew.
  const auto comeAgain = [this] {
    leaveGame();
    endLogin();
    MapCls();
    enterPracticeWorld();
  };
  // Claims the salary, and the next message buys one of the goods. Both must still count as done
  // after the new login.
  SendMsg_28_65();
  SendMsg_3_61(goods, 0, 1);
  pass(0.2f);
  comeAgain();
  EXPECT_TRUE(officialRank.level(salaryClaimed));
  EXPECT_EQ(MeritShopInfo->boughtToday[goods], 1);
  const std::int64_t ingots = heldOf(GRT_YB);
  SendMsg_28_65();
  pass(0.2f);
  EXPECT_EQ(heldOf(GRT_YB), ingots);

  // Moves the clock on by 86,400 seconds while he stays logged in. The wait after it gives the
  // client time to notice the new day.
  useTestClock(static_cast<double>(server.time()) + 24 * 60 * 60);
  pass(1.2f);
  EXPECT_FALSE(officialRank.level(salaryClaimed));
  EXPECT_EQ(MeritShopInfo->boughtToday[goods], 0);
  SendMsg_28_65();
  pass(0.2f);
  EXPECT_GT(heldOf(GRT_YB), ingots);
}

TEST_F(Growth, TheEyeOfItsCircleMakesMoreOfAFeature) {
  int circle = 0;
  // The order of this list matters: the counter gives each feature the circle whose eye
  // strengthens it.
  for (const Growing* feature : {&mounts, &powerOf(features::wings).growing, &fightSoul, &fashion, &meridians}) {
    SCOPED_TRACE(++circle);
    set(*feature, {{0, 11}});
    set(magicCircles, {});
    tellStrength(*player);
    pass(0.1f);
    // Without the bonus of the circle's eye
    const std::int64_t life = feature->gives(0, 11).at(ATAT_HP), strength = hero().nFighting;
    EXPECT_EQ(feature->total().at(ATAT_HP), life);
    set(magicCircles, {{eyeOf(circle), 3}});
    // At level 3 the eye adds 900 ten-thousandths, or 9%, and adding 9999 before the division
    // rounds up. A life of 1001 gives (900,900 + 9,999) / 10,000 = 91, where the exact share is
    // 90.09.
    EXPECT_EQ(feature->total().at(ATAT_HP), life + (life * 900 + 9999) / 10'000);
    EXPECT_EQ(feature->gives(0, 11), feature->total()) << "its page says the same";
    tellStrength(*player);
    pass(0.1f);
    EXPECT_GT(hero().nFighting, strength);
  }
}

TEST_F(Growth, AStepBringsWhatItPromises) {
  open(dragonSoul);
  set(dragonSoul, {{0, 9}, {pills, 8}});  // with every level, each pill gives more
  tellStrength(*player);
  pass(0.1f);
  // Cuts out what follows the plus sign, so "12000+350" promises 350. Without a plus sign, npos +
  // 1 wraps to 0 and the whole text remains.
  const std::string power = panelText("power"), promised = power.substr(power.find('+') + 1);
  const std::int64_t before = hero().nFighting;
  grow();
  // The gain below may be compared only if the step was taken, as a refused one would leave the
  // strength alone.
  ASSERT_EQ(dragonSoul.level(), 10);
  EXPECT_EQ(std::to_string(hero().nFighting - before), promised);
}

TEST_F(Growth, WingsAreTrainedWithFragments) {
  constexpr int fragments = 809805;
  PushUI(UI_xinfa_Main());
  pass(0.1f);
  // This page and that of the wings share the screen "PowerPage", so the button for training has
  // to depend on which of them is open.
  EXPECT_FALSE(shows(Tag("train"))) << "of wings alone";
  findScreen("PowerPage")->close();
  PushUI(UI_WingMain());
  pass(0.1f);
  const int level = training.level(ofWings);
  const std::int64_t held = heldOf(fragments);
  tap(Tag("train"));
  pass(0.2f);
  tap(Tag("raise"));
  pass(0.2f);
  EXPECT_EQ(training.level(ofWings), level + 1);
  EXPECT_LT(heldOf(fragments), held);
  findScreen("AttrTrain")->close();
  // The dot stays as long as the wings can be trained further and goes out at their highest level.
  EXPECT_TRUE(shows(Tag("train dot")));
  set(training, {{ofWings, training.highest(ofWings)}});
  EXPECT_FALSE(shows(Tag("train dot")));
}

TEST_F(Growth, MeritBuysGoodsWhileThereIsAnyLeftToday) {
  constexpr Tag goods = "goods";
  constexpr Tag offer = "exchange", take = "take";
  open(officialRank);
  // Looks the row up again each time, because a purchase changes the list.
  const auto first = [&] { return dynamic_cast<List&>(*shown(goods)).at(0); };
  const TableRow wanted = TableIndex(mydb_zhenbaoge_tbl, {"排序|theindex"})(1);
  const int price = wanted["消耗量|costjf"], limit = wanted["兑换限制|daycount"];
  const std::int64_t merit = heldOf(GRT_MERIT);
  ASSERT_GT(limit, 0);
  tapIn(first(), offer);
  EXPECT_TRUE(reads("今日还可兑换"));
  tap(take);
  pass(0.2f);
  EXPECT_EQ(heldOf(GRT_MERIT), merit - price);
  EXPECT_TRUE(reads("今日剩余兑换:" + std::to_string(limit - 1), *first()));
  // Starts at a value that shows whether the request arrived at all.
  int money = -1;
  // Takes over the server's part for purchases. From here on they are recorded but no longer
  // carried out, so the merit stays as it is.
  player->on<equipment::BuyForMerit>([&money](const auto& request) { money = request.consumption(); });
  tapIn(first(), offer);
  tap(take);
  pass(0.2f);
  EXPECT_EQ(money, wanted["消耗枚举值|Consumption"]);
  // Four more than the limit would leave -4 for today, which must be shown as 0.
  MeritShopInfo->boughtToday[wanted.key()] = limit + 4;
  meritShopChanged();
  EXPECT_TRUE(reads("今日剩余兑换:0", *first())) << "the limit has been lowered";
  // Goes back to the single purchase made above, so that the refusal below comes from the merit,
  // which is one point short, and not from the limit.
  MeritShopInfo->boughtToday[wanted.key()] = 1;

  equipment::Resources none;
  (*none.mutable_held())[GRT_MERIT] = price - 1;
  player->reply(none);
  pass(0.1f);
  tapIn(first(), offer);
  EXPECT_TRUE(reads("功勋不足!"));
}

TEST_F(Growth, DragonSoulIsHadForALevel) {
  constexpr Tag exchange = "exchange";
  constexpr Tag ok = "yes";
  PlayerPool.getHero()->peaklevel = 1;
  open(dragonSoul);
  tap(Tag("toggle"));
  const int level = PlayerPool.getHero()->dwLevel;
  EXPECT_TRUE(reads("当前等级 " + ReincarnationInfo.getShowLv(level).text));
  const std::int64_t held = heldOf(GRT_LONGHUN);
  tap(exchange);
  tap(ok);
  pass(0.2f);
  // The exchange costs exactly one level, and the server's answer has already lowered it.
  EXPECT_EQ(PlayerPool.getHero()->dwLevel, level - 1);
  EXPECT_GT(heldOf(GRT_LONGHUN), held);
}

TEST_F(Growth, NobodyGivesTheLevelAwayThatOpensThePage) {
  // One level less would shut him out of this page, so the exchange must be refused at just this
  // level.
  const int opens = FunctionOpen.GetFunctionOpenLevel(features::dragonSoul);
  alter(*player, [=](PracticeCharacter& character) { character.level = opens; });
  pass(0.2f);
  open(dragonSoul);
  tap(Tag("toggle"));
  tap(Tag("exchange"));
  tap(Tag("yes"));
  pass(0.2f);
  EXPECT_TRUE(reads("当前等级无法兑换"));
  EXPECT_EQ(PlayerPool.getHero()->dwLevel, opens);
}

TEST_F(Growth, AtTheHighestLevelDragonSoulIsHadForExperience) {
  constexpr Tag exchange = "exchange";
  constexpr Tag ok = "yes";
  constexpr int highest = 300, price = 200'000'000;
  alter(*player, [](PracticeCharacter& character) {
    character.level = highest;
    // Five points more than the price show that exactly 200,000,000 are taken and that the rest is
    // kept.
    character.experience = price + 5;
  });
  // Sets the count of earlier exchanges to 0, so that the amount expected below doesn't hang on
  // what the practice hero starts with.
  levelsOf(*player, dragonSoul)[exchangedInAll] = 0;
  pass(0.2f);
  open(dragonSoul);
  tap(Tag("toggle"));
  const std::int64_t held = heldOf(GRT_LONGHUN);
  tap(exchange);
  EXPECT_TRUE(reads("经验可获得"));
  tap(ok);
  pass(0.2f);
  EXPECT_EQ(PlayerPool.getHero()->dwLevel, highest);
  EXPECT_EQ(heldOf(GRT_EXP), 5);
  EXPECT_EQ(heldOf(GRT_LONGHUN), held + 30'000);
  // The 5 points that remain don't pay for a second exchange, and the level must not be offered in
  // their place.
  tap(exchange);
  EXPECT_TRUE(reads("经验不足"));
}

TEST_F(Growth, AnExchangeForDragonSoulIsAlwaysTheOneThatHeHasReadOf) {
  constexpr Tag exchange = "exchange";
  constexpr Tag ok = "yes";
  constexpr int highest = 300;
  open(dragonSoul);
  tap(Tag("toggle"));
  const int level = hero().dwLevel;
  // Opens the question and leaves it unanswered while the circumstances change. A confirmation may
  // carry out only what the words on the screen still say.
  tap(exchange);
  EXPECT_TRUE(reads("将降低角色等级"));
  set(dragonSoul, {{0, dragonSoul.highest()}});
  tap(ok);
  pass(0.2f);
  EXPECT_EQ(hero().dwLevel, level) << "there is nothing left to raise with it";
  EXPECT_FALSE(shows(exchange) || reads("可通过降低角色等级兑换龙魂值"));

  set(dragonSoul, {{0, 3}});
  tap(exchange);
  // Now the hero reaches the highest level while the question is open. It must switch from the
  // price of a level to that of experience.
  alter(*player, [](PracticeCharacter& character) {
    character.level = highest;
    character.experience = 400'000'000;
  });
  pass(0.2f);
  EXPECT_TRUE(reads("经验可获得"));
}

TEST_F(Growth, WhoLacksDragonSoulIsLedToItsExchange) {
  equipment::Resources little;
  (*little.mutable_held())[GRT_LONGHUN] = dragonSoul.costs()[0].needed - 1;
  player->reply(little);
  pass(0.1f);
  open(dragonSoul);
  const int level = dragonSoul.level();
  EXPECT_FALSE(shows(Tag("exchange")));
  tap(Tag("act"));
  pass(0.2f);
  EXPECT_TRUE(reads(mydb_systemmessage_tbl[1019003]["提示内容"], G_MsgLayer()));
  // The press on the button must turn the page to the exchange, which then takes the place of the
  // growth panel.
  EXPECT_TRUE(shows(Tag("exchange")));
  EXPECT_FALSE(shows(Tag("growth")));
  EXPECT_EQ(dragonSoul.level(), level);
}

TEST_F(Growth, APillBringsDragonSoul) {
  constexpr Tag buy = "buy0", take = "take";
  open(dragonSoul);
  tap(Tag("toggle"));
  tap(buy);
  EXPECT_TRUE(isOpen("QuickPurchase"));
  tap(take);
  pass(0.2f);
  ASSERT_EQ(held(701024), 1);
  const std::int64_t before = heldOf(GRT_LONGHUN);
  // Items are used by the ID of the single piece in the bag, not by the number of their kind.
  PackageInfo.useItem(one(701024).i64ItemID);
  pass(0.2f);
  EXPECT_EQ(heldOf(GRT_LONGHUN), before + 1000);
}

TEST_F(Growth, AptitudePillsCountAsFarAsTheLevelAllows) {
  constexpr int pill = 701026;
  open(dragonSoul);
  set(dragonSoul, {{0, 3}, {pills, 2}});
  // Two pills are in effect and level 3 allows three, so there is room for one more.
  const std::int64_t life = dragonSoul.fromPills().at(ATAT_HP), strength = hero().nFighting;
  ASSERT_EQ(dragonSoul.pillsAllowed(), 3);
  PackageInfo.useItem(one(pill).i64ItemID);
  pass(0.2f);
  // At an unchanged level, pills give equal shares. If two give 200, a third makes it 200 / 2 * 3
  // = 300.
  EXPECT_EQ(dragonSoul.fromPills().at(ATAT_HP), life / 2 * 3);
  EXPECT_GT(hero().nFighting, strength);
  PackageInfo.useItem(one(pill).i64ItemID);
  pass(0.2f);
  EXPECT_EQ(held(pill), 1) << "no more at this level";
}

TEST_F(Growth, SealStonesMakeMoreOfGemsAsFarAsHisLevelAllows) {
  constexpr int stone = 804697;
  // The limit comes from the table row for his level and job, so the test holds for whatever hero
  // the practice world provides.
  const int allowed = exp_table_index(hero().dwLevel, hero().job)["刻印石上限"];
  open(gems);
  set(gems, {{0, 12}, {pills, allowed - 1}});
  tellStrength(*player);
  pass(0.2f);
  const std::int64_t strength = hero().nFighting;
  const int had = held(stone);
  // Starting one below the limit, the first stone is used up and the second must stay in the bag.
  for (int stones = 0; stones < 2; ++stones) {
    PackageInfo.useItem(one(stone).i64ItemID);
    pass(0.2f);
  }
  EXPECT_EQ(held(stone), had - 1);
  EXPECT_GT(hero().nFighting, strength);
  tap(Tag("stone"));
  const std::string all = std::to_string(allowed);
  EXPECT_TRUE(reads("当前已使用:" + all + "/" + all));
}

TEST_F(Growth, ALookAtTheOtherTabKeepsTheTrack) {
  constexpr Tag tabs = "tabs", track = "place";
  const auto turnTo = [&](int tab) {
    shown(tabs)->children()[tab]->find("tab button")->tap();
    pass(0.1f);
  };
  open(luck);
  // Chooses the second track, whose values speak of ward instead of luck.
  findScreen("Bless")->root()->find("places")->children()[1]->find(track)->tap();
  const std::string ofWard = panelText("now");
  EXPECT_THAT(ofWard, testing::HasSubstr("守护值"));
  turnTo(1);
  ASSERT_TRUE(isOpen("HolyBless"));
  turnTo(0);
  EXPECT_EQ(panelText("now"), ofWard);
  // Closing the page ends the memory of the track, unlike a change of tabs. The next visit begins
  // with luck.
  findScreen("Bless")->close();
  open(luck);
  EXPECT_THAT(panelText("now"), testing::HasSubstr("幸运值"));
}

TEST_F(Growth, HeSwipesFromLuckToWard) {
  open(luck);
  const Node& board = *shown(Tag("board"));
  const Vec2 from = board.screenPoint(board.centre()), to = from - Vec2{300, 0};
  touchBegan(from);
  // Moves the finger by a tenth of the way in each frame, 30 units at a time, so that the board
  // can follow it.
  for (float share = 0; share < 1; share += 0.1f) {
    touchMoved({from.x + (to.x - from.x) * share, from.y});
    passFrame(1 / 60.f);
  }
  touchEnded(to);
  pass(0.5f);
  EXPECT_THAT(panelText("now"), testing::HasSubstr("守护值"));
  // Ward is the last track, so there is no arrow onwards, but the one back to luck must work.
  EXPECT_FALSE(shows(Tag("to track1")));
  tap(Tag("to track0"));
  pass(0.5f);
  EXPECT_THAT(panelText("now"), testing::HasSubstr("幸运值"));
}

TEST_F(Growth, APrayerThatHisLevelForbidsPromisesNothing) {
  alter(*player, [](PracticeCharacter& character) { character.level = 50; });
  PushUI(findScreen("HolyBless")->openSample());
  pass(0.1f);
  // At level 50 the next step is out of reach, so the page shows neither its values nor a gain in
  // power.
  EXPECT_FALSE(inPanel("next")->onScreen());
  EXPECT_THAT(panelText("power"), testing::Not(testing::HasSubstr("+")));
}

TEST_F(Growth, WhoRaisesHisLuckFirstFindsThePrayerAsHeLeftIt) {
  constexpr Tag tabs = "tabs";
  constexpr Tag cancel = "no";
  // This place isn't among the levels set below, so it starts at 0.
  constexpr int ring = 3;
  set(holyPrayer, {{0, 10}, {1, 10}, {2, 10}});
  alter(*player, [](PracticeCharacter& character) { character.level = 200; });
  PushUI(findScreen("HolyBless")->openSample());
  pass(0.1f);
  EXPECT_TRUE(reads("幸运诅咒", *inPanel("attributes"))) << "although only the ring raises it";
  const auto places = [] { return findScreen("HolyBless")->root()->find("places"); };
  places()->children()[ring]->find("place")->tap();
  const std::string ofRing = panelText("now");
  // Provides what the ring's first step costs, so that a shortage can't be the reason why it isn't
  // raised.
  alter(*player, [](PracticeCharacter& character) { give(character, {int(holyPrayer.costs(ring)[0].item), 99}); });
  pass(0.1f);
  // Lowers the luck on the client alone. That is enough for the page to ask whether he wants to
  // raise his luck first.
  hero().nLucky = 3;
  grow();
  // Declining to go on with the prayer leads to the page of luck and leaves the ring as it was.
  tap(cancel);
  pass(0.1f);
  ASSERT_TRUE(isOpen("Bless") && !isOpen("HolyBless"));
  shown(tabs)->children()[1]->find("tab button")->tap();
  pass(0.1f);
  EXPECT_EQ(panelText("now"), ofRing);
  EXPECT_EQ(holyPrayer.level(ring), 0);
}

TEST_F(Growth, ABlessingTellsHowItWent) {
  open(luck);
  set(luck, {{0, 3}, {2, 3}});
  grow();
  // The outcome is left to chance, so the test takes either one and demands the message of success
  // exactly when the level has risen.
  const bool risen = luck.level() == 4;
  EXPECT_EQ(reads("祈福成功"), risen);
  pass(1);
  EXPECT_FALSE(reads("祈福成功"));
}

TEST_F(Growth, BothBlessingsAreOnePageHoweverHeComesThere) {
  FunctionOpen.OpenPanelByFunctionId(features::blessing);
  FunctionOpen.OpenPanelByFunctionId(features::holyPrayer);
  // The second call replaces the first page instead of laying another over it. The third finds the
  // pair open and must leave the shown tab alone.
  EXPECT_TRUE(isOpen("HolyBless") && !isOpen("Bless"));
  FunctionOpen.OpenPanelByFunctionId(features::blessing);
  EXPECT_TRUE(isOpen("HolyBless") && !isOpen("Bless")) << "it is open already";
}

TEST_F(Growth, ABlessingIsPaidOnceHoweverOftenHeTaps) {
  constexpr int charm = 801007;
  // A hundred charms are plenty, so three payments would be possible and a shortage can't hide
  // them.
  alter(*player, [](PracticeCharacter& character) { give(character, {charm, 100}); });
  open(luck);
  set(luck, {{0, 5}, {2, 8}});
  const int before = held(charm), price = static_cast<int>(luck.costs()[0].needed);
  // Taps the node directly without letting time pass, so the three taps come before any answer.
  for (int taps = 0; taps < 3; ++taps) inPanel("act")->tap();
  pass(0.5f);
  EXPECT_EQ(held(charm), before - price);
}

TEST_F(Growth, ARefusedBlessingBeginsNoOthers) {
  int asked = 0;
  // Answers with an error and without levels, which must also end the automatic attempts.
  player->on<dungeons::Bless>([&asked](const auto&) {
    ++asked;
    equipment::Grown refused;
    refused.set_function(equipment::BLESSING);
    refused.set_errorcode(1001);
    player->reply(refused);
  });
  open(luck);
  set(luck, {{0, 1}, {2, 8}});
  tap(Tag("automatic"));
  grow();
  set(luck, {{0, 2}, {2, 8}});  // for example, an item has raised it
  // The level has risen by other means than the refused attempt, so there is no success to report.
  EXPECT_FALSE(reads("祈福成功"));
  pass(2);
  EXPECT_EQ(asked, 1);
}

TEST_F(Growth, BlessingsThatGoOnByThemselvesGoOnWithALateAnswer) {
  int asked = 0;
  std::function<void()> late;
  player->on<dungeons::Bless>([&](const auto&) {
    ++asked;
    // Keeps the answer back until the test calls it. That way the test decides how late it comes.
    late = player->later([] { tellGrown(*player, luck); });
  });
  open(luck);
  set(luck, {{0, 1}, {2, 8}});
  tap(Tag("automatic"));
  grow();
  // Twelve seconds of silence must not lead to a second request, as both could then be answered
  // and paid.
  pass(12);
  EXPECT_EQ(asked, 1) << "it may still be answered";
  late();
  pass(2);
  EXPECT_EQ(asked, 2);
}

TEST_F(Growth, PatternsRiseStarByStarAsTheirTableTells) {
  open(battlePatterns);
  // Checks the stored level and star itself and returns whether the page names the same ones. The
  // stored patterns count from 1, while the steps count from 0.
  const auto standsAt = [&](int step, int level, int star) {
    set(battlePatterns, {{0, step}});
    EXPECT_EQ(EquipInfo.fiveLines[1].lv, level);
    EXPECT_EQ(EquipInfo.fiveLines[1].star, star);
    return panelText("now") == "金纹 " + std::to_string(level) + "级" + std::to_string(star) + "星";
  };
  // Five steps make a level: step 4 is level 1 with 4 stars, and step 5 is level 2 with none.
  EXPECT_TRUE(standsAt(4, 1, 4));
  EXPECT_TRUE(standsAt(5, 2, 0));
  EXPECT_FALSE(inPanel("full")->onScreen());
  EXPECT_TRUE(
      standsAt(battlePatterns.highest(), globalValue(Global::highestPatternLevel), globalValue(Global::highestPatternStar)));
  EXPECT_TRUE(inPanel("full")->onScreen());

  // The sixth pattern takes the lowest level of the other five, so it has no step of its own to
  // offer.
  shown("patterns")->children()[5]->find("place")->tap();
  EXPECT_TRUE(reads("等级为五个战纹最低等级"));
  EXPECT_FALSE(inPanel("full")->onScreen() || inPanel("act")->onScreen()) << "yin and yang follows the others";
}

TEST_F(Growth, TheStrengthOfYinAndYangCountsAsSoonAsItFollows) {
  open(battlePatterns);
  set(battlePatterns, {{0, 0}, {1, 5}, {2, 5}, {3, 0}, {4, 5}, {5, 0}});
  // Raises the first pattern while the fourth is still at 0, so the sixth has nothing to follow
  // yet. With the others at 5, the same step from 4 to 5 brings it along.
  grow();
  EXPECT_EQ(battlePatterns.level(5), 0) << "one of the others isn't active yet";
  set(battlePatterns, {{0, 4}, {1, 5}, {2, 5}, {3, 5}, {4, 5}, {5, 0}});
  grow();
  ASSERT_GT(battlePatterns.level(5), 0);
  // The strength told with the step must already contain the sixth pattern. If it were left out,
  // reckoning anew would change the number.
  const std::int64_t strength = hero().nFighting;
  tellStrength(*player);
  pass(0.1f);
  EXPECT_EQ(hero().nFighting, strength);
}

TEST_F(Growth, BlessingsGoOnByThemselvesUntilThePageCloses) {
  constexpr Tag byItself = "automatic", tabs = "tabs", closeButton = "close";
  constexpr int charm = 801007;
  // The supply must outlast the attempts, because running out would stop them just as closing
  // does.
  alter(*player, [](PracticeCharacter& character) { give(character, {charm, 400}); });
  open(luck);
  set(luck, {{0, 1}, {2, 8}});  // far below the highest level, because a new highest level ends the automatic attempts
  // A double tap must not switch the automatic mode on and straight off again, as the attempts
  // below depend on it.
  doubleTap(byItself);
  grow();
  int left = held(charm);
  shown(tabs)->children()[1]->find("tab button")->tap();
  // The attempts go on although the other tab is shown, so changing tabs doesn't count as closing
  // the page.
  pass(3);
  EXPECT_TRUE(isOpen("HolyBless"));
  EXPECT_LT(held(charm), left);
  tap(closeButton);
  pass(0.3f);
  // Read after a short wait, so that an attempt already under way when the page closed isn't
  // mistaken for a new one.
  left = held(charm);
  pass(3);
  EXPECT_EQ(held(charm), left);
}

TEST_F(Growth, SkillsThatComeWithAFeatureTellWhatTheyDo) {
  struct Case {
    const char* screen;
    Tag skills;
    const char* effect;
  };
  for (const auto& [screen, skills, effect] :
       {Case{"GodBlessPage", Tag("skills"), "造成双倍伤害"}, Case{"Reincarnation", "skills", "攻击提升"},
        Case{"JingMaiMain", "skills", "无视目标"}}) {
    PushUI(findScreen(screen)->openSample());
    pass(0.1f);
    // The words may appear only after the tap on the skill, or finding them afterwards would prove
    // nothing.
    EXPECT_FALSE(reads(effect));
    shown(skills)->children().front()->find("place")->tap();
    EXPECT_TRUE(reads(effect)) << effect;
    findScreen(screen)->close();
  }
}

TEST_F(Growth, ANewRankIsCelebrated) {
  constexpr Tag newRank = "new rank";
  open(officialRank);
  set(officialRank, {{0, 0}, {historyPoints, 100'000}});
  EXPECT_FALSE(isOpen("GovernmentGetRich"));
  for (const int rank : {1, 2}) {  // the second promotion comes while the first one is still celebrated
    grow();
    ASSERT_EQ(officialRank.level(), rank);
    // The second promotion must replace the name shown by the first one instead of waiting for its
    // end.
    EXPECT_EQ(text(newRank), officialRank.rules.row(0, rank)["小阶名称"].text());
  }
  const Node &banner = *shown(Tag("banner")), &changed = *inPanel("all");
  // Heights grow upwards here, so the lower edge of the banner has to be above the upper edge of
  // the panel.
  EXPECT_GT(banner.screenPoint({}).y, changed.screenPoint({0, changed.size().height}).y) << "it lies on what it tells of";
  pass(3.5f);
  EXPECT_FALSE(isOpen("GovernmentGetRich"));

  grow();
  ASSERT_TRUE(isOpen("GovernmentGetRich"));
  findScreen("Government")->close();
  EXPECT_FALSE(isOpen("GovernmentGetRich")) << "it takes taps meant for the world";
}

TEST_F(Growth, StarsSayWhatIsShort) {
  PushUI(findScreen("RisingStar_Main")->openSample());
  // Spends everything but 10 gold pieces, too few for a star, and stops the test if that fails.
  ASSERT_TRUE(spend(*player, {}, player->hero.dwgold() - 10));
  pass(0.1f);
  grow();
  EXPECT_TRUE(reads("金币不足", G_MsgLayer()));
}

TEST_F(Growth, AHeroWithAllStarsLeavesAnAfterImage) {
  const auto isOnAfterTap = [this] {
    PushUI(findScreen("RisingStar_Main")->openSample());
    tap(Tag("after-image"));
    pass(0.2f);
    findScreen("RisingStar_Main")->close();
    return *weaponAfterImage;
  };
  Levels enough;
  for (int position = 0; position < 8; ++position) enough[position] = 21;
  set(stars, enough);
  // Lowers one position in the server's copy alone. The client believes that everything is at 21,
  // so the refusal has to come from the server.
  levelsOf(*player, stars)[7] = 20;
  EXPECT_FALSE(isOnAfterTap());
  EXPECT_EQ(EquipInfo.getUpStarLvl(0), 21) << "what he wears bears them";
  levelsOf(*player, stars)[7] = 21;
  EXPECT_TRUE(isOnAfterTap());
  // The choice must survive a new login, so it is read back after everything belonging to the old
  // one has been ended.
  leaveGame();
  endLogin();
  MapCls();
  enterPracticeWorld();
  EXPECT_TRUE(*weaponAfterImage);

  constexpr int crowd = 2;
  const auto seen = [] { return G_MapLayer().child(crowd)->children().size(); };
  // Counts what stands among the figures before he runs. The images he leaves must add to this
  // number and be gone again five seconds later.
  const std::size_t before = seen();
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  hero->runByAStar(hero->logicPos.x + 3, hero->logicPos.y);
  pass(0.4f);
  EXPECT_GT(seen(), before);
  pass(5);
  EXPECT_EQ(seen(), before);
}

TEST_F(Growth, OnlyWhatHasGrownIsCelebrated) {
  PushUI(findScreen("RisingStar_Main")->openSample());
  const auto celebrated = [] { return bool(findScreen("RisingStar_Main")->root()->find(Tag("art"))->childNamed("success")); };
  // Sends unchanged levels, which is how a failed attempt looks to the client.
  tellGrown(*player, stars);
  pass(0.1f);
  EXPECT_FALSE(celebrated()) << "an attempt has failed";
  // Changes the server's copy only. The client learns of it through tellGrown() and can tell by
  // comparison which position has grown.
  ++levelsOf(*player, stars)[1];
  tellGrown(*player, stars);
  pass(0.1f);
  EXPECT_FALSE(celebrated()) << "he looks at another position by now";
  ++levelsOf(*player, stars)[0];
  tellGrown(*player, stars);
  pass(0.1f);
  EXPECT_TRUE(celebrated());
}

TEST_F(Growth, EachSuccessIsCelebrated) {
  const Held<Node> grown = make<Node>();
  celebrateGrowth(*grown);
  const NodeRef first = grown->childNamed("success");
  celebrateGrowth(*grown);
  EXPECT_TRUE(grown->childNamed("success"));
  // The reference turns false once its node is gone, so two effects can't pile up on the same
  // picture.
  EXPECT_FALSE(first) << "the next one takes its place";
}

TEST(LevelBeads, TellTheShareOfALongTable) {
  const Held<Node> row = make<Node>();
  row->setSize({200, 20});
  // Up to ten levels have a bead each. A longer table is shown as ten beads, lit by the share
  // rounded down: 7 of 100 lights none, 99 lights 9, and the last bead waits for the full 100.
  for (const auto& [count, reached, beads, lit] :
       {std::tuple(10, 7, 10, 7), {100, 7, 10, 0}, {100, 99, 10, 9}, {100, 100, 10, 10}}) {
    EXPECT_EQ(showBeadRow(*row, count, reached), lit) << reached << " of " << count;
    EXPECT_EQ(std::ssize(row->childNamed("beads")->children()), beads);
  }
}

TEST_F(Growth, TheIconOfAPriceLeadsWhereItsShortageLeads) {
  constexpr int qiPill = 809802;
  open(meridians);
  // Qi is no item that could be looked at, so the icon opens the window of the pill that brings
  // it, just as a failed attempt does.
  inPanel("icon1")->children()[0]->tap();
  pass(0.2f);
  EXPECT_TRUE(reads(itemName(qiPill)));
}

TEST_F(Growth, APillThatHeHasIsTakenWhereItsStrengthIsShort) {
  constexpr int qiPill = 809802;
  alter(*player, [](PracticeCharacter& character) { give(character, {qiPill}); });
  pass(0.1f);
  open(meridians);
  const std::int64_t before = heldOf(GRT_ZHENQI);
  inPanel("icon1")->children()[0]->tap();
  pass(0.5f);
  tap(Tag("use"));
  pass(0.5f);
  EXPECT_EQ(heldOf(GRT_ZHENQI), before + 5000);
  // After the pill is taken he must be back on the page, with no window left over from the bag or
  // from the result.
  for (const char* window : {"BagItem_GainAll", "ItemUseResultShow", "BagAll"}) EXPECT_FALSE(isOpen(window)) << window;
}

// Writes its own small table before entering the world, so that the prayer works with these three
// rows. Place 0 is ordinary and has two levels, while place 1 is special and asks for 3 levels in
// other places.
struct OtherPrayers : Client {
  OtherPrayers() {
    writeTable("shenqifu",
               "编号,部位,等级,解锁等级,部位名称,是否特殊部位,特殊部位解锁等级,消耗道具\n"
               "1,0,1,80,甲,0,50,803101-1\n2,1,1,80,乙,1,3,803101-1\n3,0,2,300,甲,0,50,803101-1\n");
    enterPracticeWorld();
  }
};

TEST_F(OtherPrayers, OnlySpecialPlacesWaitForTheOthers) {
  // A reference to the client's own levels, so the change below counts at once and without a
  // message.
  Levels& levels = levelsOf(holyPrayer.rules.function);
  levels = {{0, 0}, {2, 2}};
  // Place 0 has a 50 in the column for special places, but it isn't special, so that number must
  // not hold it back.
  EXPECT_TRUE(holyPrayer.isOpen(0));
  // The levels add up to 0 + 2 = 2, one less than place 1 asks for. Raising place 0 to 1 makes it
  // 3 and opens place 1.
  EXPECT_FALSE(holyPrayer.isOpen(1));
  levels[0] = 1;
  EXPECT_TRUE(holyPrayer.isOpen(1));
  // Its next level asks for hero level 300, but that holds back the step and not the place, which
  // goes by the 80 of its first row.
  EXPECT_TRUE(holyPrayer.isOpen(0)) << "its first level tells when the place opens";
}

}  // namespace
