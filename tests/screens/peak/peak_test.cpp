// Growth beyond the hero's highest level, and the god weapon with its talents.
#include "state/peak.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "slow_line.h"
#include "state/items.h"
#include "state/magic_circles.h"
#include "state/talents.h"
#include "world/roles.h"

namespace {

// The player object plays the server's side: a test changes its records or handlers, and what the
// client shows or knows is read after pass() has given the news time to arrive.
class Peak : public Client {
 protected:
  Peak() { enterPracticeWorld(); }

  // Overwrites the listed places and leaves the others at the level they had, so a test has to
  // name the places it depends on. The levels go into the server's record; tellGrown and the short
  // wait bring them to the client.
  void set(const Growing& feature, const Levels& levels) {
    for (const auto& [place, level] : levels) levelsOf(*player, feature)[place] = level;
    tellGrown(*player, feature);
    pass(0.1f);
  }
  void open(const char* screen) {
    PushUI(findScreen(screen)->openSample());
    pass(0.2f);
  }
  // Spends each stack by its own count, so that a later reward leaves a test with an exact number
  // of the item.
  void drop(int item) {
    for (const ItemRecord& held : PackageInfo.getBagList())
      if (held.dwBaseID == item) spend(*player, {{item, held.dwCount}});
    pass(0.1f);
  }
};

constexpr Tag add = "add", save = "save";

// At level 28 a sure attempt takes ten stones. The first tick comes before he has them and opens
// another window, which is closed before the stones are given and the tick is tried again.
TEST_F(Peak, StonesMakeAnAttemptSure) {
  constexpr Tag tick = "certain";
  constexpr int stone = 803470;
  set(peakLevel, {{0, 28}});
  open("Peak_Main");
  EXPECT_FALSE(reads("100%"));
  EXPECT_EQ(stonesForNextPeak().count, 10);
  tap(tick);
  EXPECT_FALSE(reads("100%")) << "six stones don't suffice";
  findScreen("BagItem_GainAll")->close();
  reward(*player, {{stone, 10}, {GRT_PEAKEXP, 99'000}, {GRT_GOLD, 1}});
  pass(0.2f);
  tap(tick);
  EXPECT_TRUE(reads("100%"));
  // A plain assignment sends nothing to the client. The single gold that follows goes through
  // reward, and the wait lets the client catch up before the attempt.
  player->character.experience = 60'000'000;
  reward(*player, {{GRT_GOLD, 1}});
  pass(0.2f);
  const int stones = PackageInfo.getBagItemNumNotInBaiTan(stone);
  tap("突破巅峰");
  pass(0.2f);
  EXPECT_EQ(peakLevel.level(), 29);
  EXPECT_EQ(PlayerPool.getHero()->peaklevel, 29);
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(stone), stones - 10);
  EXPECT_FALSE(reads("100%")) << "the next step offers no certain success, whatever is ticked";
}

// Tapped points are a draft until they are saved: two taps leave 10 of 12 free, and cancel brings
// back the 12. With nothing in the draft, saving gives a hint instead.
TEST_F(Peak, PointsArePlacedTogetherAndCanBeTakenBack) {
  constexpr Tag cancel = "cancel", reset = "reset", resetTime = "reset time";
  constexpr Tag ok = "yes";
  open("PeakDragon_Main");
  tap(save);
  EXPECT_TRUE(reads("请先选择属性点"));
  tap(add);
  tap(add);
  EXPECT_TRUE(reads("可用巅峰点数：10"));
  EXPECT_TRUE(reads("1600")) << "two points of life";
  tap(cancel);
  EXPECT_TRUE(reads("可用巅峰点数：12"));
  for (int points = 0; points < 12; ++points) tap(add);
  EXPECT_FALSE(shown(add)->touchable());
  // Read before the points are saved, since it serves twice: saving must raise the strength above
  // it, and the reset must return to exactly this number.
  const std::int64_t strength = PlayerPool.getHero()->nFighting;
  tap(save);
  pass(0.2f);
  EXPECT_GT(PlayerPool.getHero()->nFighting, strength);
  EXPECT_EQ(PeakInfo->points[EPPT_NORMAL].at(0), 12);
  EXPECT_EQ(PeakInfo->points[EPPT_NORMAL].free(), 0);
  tap(reset);
  EXPECT_TRUE(reads("每次重置冷却30分钟"));
  tap(ok);
  pass(0.2f);
  EXPECT_EQ(PeakInfo->points[EPPT_NORMAL].free(), 12);
  EXPECT_EQ(PlayerPool.getHero()->nFighting, strength);
  EXPECT_TRUE(shows(resetTime));
  EXPECT_FALSE(shows(reset));
}

TEST_F(Peak, PointsArePlacedOnce) {
  open("PeakDragon_Main");
  for (int points = 0; points < 3; ++points) tap(add);
  tap(save);
  // The second round of add and save follows at once, before the answer to the first has been
  // waited for. It must change nothing: 3 points are placed and 12 - 3 = 9 stay free.
  tap(add);
  tap(save);
  pass(0.5f);
  EXPECT_EQ(PeakInfo->points[EPPT_NORMAL].at(0), 3);
  EXPECT_TRUE(reads("可用巅峰点数：9"));
}

// Bases are built in the order they are listed, so OnSlowLine is in place before the constructor
// of Peak enters the world.
class PeakFarAway : OnSlowLine, public Peak {};

TEST_F(PeakFarAway, NothingJoinsPointsOfWhichNobodyHasHeard) {
  open("PeakDragon_Main");
  for (int points = 0; points < 3; ++points) tap(add);
  // Set once the screen is open and the points are tapped in. The check at 5.5 seconds then falls
  // before the answer, when the client has already reported silence. The 15 seconds at the end
  // leave room for the late answer and for anything the second save might have sent.
  SlowLine::seconds = 7;
  tap(save);
  pass(5.5f);
  ASSERT_TRUE(reads("服务器没有回应"));
  tap(add);
  tap(save);
  pass(15);
  EXPECT_EQ(PeakInfo->points[EPPT_NORMAL].at(0), 3);
}

// Three kinds of news arrive while 3 points are unsaved: a changed seal, points of another type
// and a new day. None of them may rebuild the draft from what the server knows, or 12 points would
// be free again instead of 9.
TEST_F(Peak, OtherNewsLeaveUnsavedPointsAlone) {
  // This is 16:00 UTC, which is midnight eight hours further east.
  constexpr double midnight = 1'800'028'800;
  // Uses up a reset first, so that the count of zero after midnight shows that the new day has
  // cleared it.
  send_msg_pbQueryPeakPointReset(EPPT_NORMAL);
  open("PeakDragon_Main");
  for (int points = 0; points < 3; ++points) tap(add);
  tap(*shown("seal1"));
  pass(0.2f);
  dungeons::PeakPoints ofSeason;
  ofSeason.set_pointtype(EPPT_SEASON);
  ofSeason.set_total(5);
  player->reply(ofSeason);
  useTestClock(midnight);
  pass(2);
  EXPECT_EQ(PeakInfo->points[EPPT_NORMAL].resetsToday, 0);
  EXPECT_TRUE(reads("可用巅峰点数：9"));
  tap(save);
  pass(0.2f);
  EXPECT_EQ(PeakInfo->points[EPPT_NORMAL].at(0), 3);
}

// Fills one vein to its limit of 40 and expects exactly one closed button. The add buttons also
// close when no point is free, so a count of one shows that points are left and that the limit
// alone closed this one.
TEST_F(Peak, AVeinTakesNoMoreThanItsMost) {
  constexpr int attack = 1, most = 40;
  set(peakLevel, {{0, 30}});
  send_msg_pbQueryPeakPointReset(EPPT_NORMAL);
  pass(0.2f);
  send_msg_pbQueryPeakPointSet(EPPT_NORMAL, {{attack, most}});
  pass(0.2f);
  EXPECT_EQ(PeakInfo->points[EPPT_NORMAL].at(attack), most);
  open("PeakDragon_Main");
  const NodeRef list = findScreen("PeakDragon_Main")->root()->find(Tag("veins"));
  int closed = 0;
  // A lambda can't name itself, so it is handed to itself as the first argument. The return type
  // has to be spelled out, because the recursive call needs it before it could be deduced.
  const auto count = [&](const auto& self, Node& node) -> void {
    if (node.word == add && node.hasHandler() && !node.touchable()) ++closed;
    for (const Held<Node>& child : node.children()) self(self, *child);
  };
  count(count, *list);
  EXPECT_EQ(closed, 1);
}

TEST_F(Peak, ATapPutsASealOnASkillAndALongPressTellsOfIt) {
  constexpr Tag firstSeal = "seal1";
  constexpr int skill = 10500;
  open("PeakDragon_Main");
  pass(0.2f);
  const NodeRef seal = shown(firstSeal);
  // A touch is given as a point on the screen, so the centre of the seal is converted from its own
  // coordinates first.
  const Vec2 middle = seal->screenPoint(seal->centre());
  touchBegan(middle);
  pass(0.4f);
  EXPECT_TRUE(reads("半月斩伤害提高15%"));
  touchEnded(middle);
  pass(0.2f);
  EXPECT_FALSE(reads("半月斩伤害提高15%"));
  // The end of a long press must not count as a tap, or reading about a seal would also select it.
  EXPECT_EQ(PeakInfo->fuyinselect[skill], 0);
  tap(*seal);
  pass(0.2f);
  EXPECT_EQ(PeakInfo->fuyinselect[skill], 1);
}

// Six stars stand at 5 and the last at 2, level with the spirit. The items are given first, so
// what holds the spirit back is that one star; a single step of it is enough to free the spirit.
TEST_F(Peak, TheSpiritWaitsForTheLowestStar) {
  set(peakAwakening, {{0, 5}, {1, 5}, {2, 5}, {3, 5}, {4, 5}, {5, 5}, {6, 2}, {peakSpirit, 2}});
  reward(*player, {{803480, 99}, {803481, 99}});
  pass(0.2f);
  EXPECT_EQ(warIntent(), 33);
  EXPECT_FALSE(peakAwakening.canGrow(peakSpirit));
  send_msg_pbQueryGardePeakjuexing(6);
  pass(0.2f);
  EXPECT_TRUE(peakAwakening.canGrow(peakSpirit));
}

TEST_F(Peak, TheStarThatHasRisenIsCelebrated) {
  reward(*player, {{803480, 99}, {803481, 99}});
  pass(0.2f);
  open("PeakWaking_Main");
  tap("开阳");
  tap(Tag("act"));
  // Another star is chosen before the answer is waited for. The effect has to go to the star that
  // rose, not to the one that is selected when the answer comes.
  tap("玉衡");
  pass(0.2f);
  // Climbs from the star's name to the row that contains it and looks for the effect among the
  // direct children of that row.
  const auto celebrated = [](std::string_view star) {
    const Node* cell = withWords(star, *findScreen("PeakWaking_Main")->root()->find("stations"));
    while (cell && !cell->isRow) cell = cell->parent();
    return cell && std::ranges::any_of(cell->children(), [](const auto& part) { return part->name == "success"; });
  };
  EXPECT_TRUE(celebrated("开阳"));
  EXPECT_FALSE(celebrated("玉衡") || celebrated("元神"));
}

// Each case gives a talent, the levels he has and the exact text of what is still missing.
// Conditions that are met drop out of the text: talent 9 lacks two talents at first, and with
// place 6 at level 2 the line for 追影 is gone. An empty text means that nothing is missing.
TEST_F(Peak, WhatTalentsWait) {
  struct Case {
    int talent;
    Levels levels;
    const char* missing;
  };
  Levels everyOne;
  for (int talent = 1; talent < wheelTalents; ++talent) everyOne[talent] = 1;
  const Case cases[] = {{1, {}, ""},
                        {2, {{1, 1}}, "锋锐达到2级"},
                        {2, {{1, 2}}, ""},
                        {9, {}, "追影达到2级\n怒焰达到2级"},
                        {9, {{6, 2}}, "怒焰达到2级"},
                        {16, {{1, 5}}, "所有天赋达到1级解锁"},
                        {16, everyOne, ""},
                        {17, {{23, 3}}, "巅峰等级达到1级\n总天赋点达到4点"},
                        {22, {{17, 1}, {18, 1}, {19, 1}, {20, 1}}, "巅峰不屈达到1级"}};
  for (const Case& expected : cases) {
    // Assigns the whole map, so no level of the previous case remains. It is the client's own
    // copy, and no news is needed.
    levelsOf(godWeapon.rules.function) = expected.levels;
    EXPECT_EQ(stillMissing(expected.talent), expected.missing) << expected.talent;
  }
}

TEST_F(Peak, TheGodWeaponRisesForAsLongAsItsEnergyLasts) {
  set(godWeapon, {{0, 10}});
  constexpr int energy = 803453;
  // The step to level 11 costs 200 + 11 * 11 * 6 = 926 and the step to 12 costs 200 + 12 * 12 * 6
  // = 1064. With 5 more here and 1 from the reward he has 1996. One tap pays both steps, and the 6
  // that are left can't pay a third.
  player->character.resources[energy] = 200 + 11 * 11 * 6 + 200 + 12 * 12 * 6 + 5;
  reward(*player, {{energy, 1}});
  pass(0.2f);
  open("GodSoldier_Main");
  EXPECT_TRUE(reads("lv.10"));
  EXPECT_TRUE(reads("神兵能量："));
  tap("升级神兵");
  pass(0.7f);
  EXPECT_TRUE(reads("/926")) << "the bar fills up for the level that is reached";
  pass(3.3f);
  EXPECT_EQ(godWeapon.level(), 12);
  EXPECT_EQ(heldOf(energy), 6);
}

TEST_F(Peak, TheBarFillsUpForEachLevelOfAnAnswer) {
  set(godWeapon, {{0, 10}});
  // Replaces the server's handler with one that grants two levels in a single answer. The bar must
  // still run through both, first up to 926 for level 11 and then up to 1064 for level 12.
  player->on<dungeons::stShenBingOpt>([this](const auto&) { set(godWeapon, {{0, 12}}); });
  constexpr int energy = 803453;
  reward(*player, {{energy, 100'000}});
  pass(0.2f);
  open("GodSoldier_Main");
  tap("升级神兵");
  pass(0.5f);
  EXPECT_TRUE(reads("/926"));
  pass(1);
  EXPECT_TRUE(reads("/1064"));
}

TEST_F(Peak, TheWeaponShinesOnceItsBarIsFull) {
  set(godWeapon, {{0, 10}});
  reward(*player, {{803453, 1000}});
  pass(0.2f);
  open("GodSoldier_Main");
  const auto shines = [this] { return shown("growth")->childNamed("success") && shown("flash")->childNamed("success"); };
  tap("升级神兵");
  // The level is known by now, but the bar is still filling. The effect belongs to the end of the
  // bar, so it may not show yet.
  pass(0.6f);
  ASSERT_EQ(godWeapon.level(), 11);
  EXPECT_FALSE(shines());
  pass(0.7f);
  EXPECT_TRUE(shines());
}

TEST_F(Peak, TheButtonShinesAgainOnceTheBarIsFull) {
  set(godWeapon, {{0, 10}});
  constexpr int energy = 803453;
  reward(*player, {{energy, 100'000}});
  pass(0.2f);
  open("GodSoldier_Main");
  const auto shines = [this] { return bool(shown("act")->childNamed("glow 45106")); };
  EXPECT_TRUE(shines());
  tap("升级神兵");
  pass(0.3f);
  // Looks at a talent and returns to the weapon while the bar is filling. Showing the weapon anew
  // must not light the button early, although there is energy enough for the next level.
  shown("wheel")->children()[0]->find("place")->tap();
  tap(Tag("to weapon"));
  EXPECT_FALSE(shines());
  pass(1);
  EXPECT_TRUE(shines());
}

TEST_F(Peak, NobodyPaysTwiceWhileTheBarFillsUp) {
  set(godWeapon, {{0, 10}});
  constexpr int energy = 803453;
  // Pays for level 11 and leaves 1, so the first tap can't lead on to level 12 by itself. The
  // large reward comes after level 11 is reached, and from then on it is the filling bar that has
  // to hold back the second tap.
  player->character.resources[energy] = 200 + 11 * 11 * 6;
  reward(*player, {{energy, 1}});
  pass(0.2f);
  open("GodSoldier_Main");
  tap("升级神兵");
  pass(0.2f);
  ASSERT_EQ(godWeapon.level(), 11);
  reward(*player, {{energy, 100'000}});
  pass(0.1f);
  tap("升级神兵");
  pass(0.2f);
  EXPECT_EQ(godWeapon.level(), 11);
}

TEST_F(Peak, AfterARefusalTheGodWeaponWaitsForHim) {
  constexpr int energy = 803453;
  set(godWeapon, {{0, 10}});
  open("GodSoldier_Main");
  // Emptied in the server's record after the screen has opened, with no news sent, so that the tap
  // is refused.
  player->character.resources[energy] = 0;
  tap("升级神兵");
  pass(0.2f);
  ASSERT_EQ(godWeapon.level(), 10);
  reward(*player, {{energy, 100'000}});
  // Energy and news of the weapon both arrive after the refusal. The rise that goes on by itself
  // must have ended with it, so 2 seconds later the level is still 10.
  tellGrown(*player, godWeapon);
  pass(2);
  EXPECT_EQ(godWeapon.level(), 10);
}

TEST_F(Peak, ThePeaksWheelShowsWhatHeLookedAt) {
  constexpr Tag turn = "to wheel";
  set(godWeapon, {{0, 10}, {1, 1}});
  open("GodSoldier_Main");
  tap(turn);
  EXPECT_TRUE(reads("lv.10")) << "the weapon";
  tap(turn);
  EXPECT_FALSE(reads("lv.10")) << "a talent of the wheel";
  tap(turn);
  EXPECT_TRUE(reads("学习后效果：")) << "the first talent of the peak";
}

// The number of levels depends on the hero's job, because the row function returns an empty row
// beyond the last one. Going from job 0 to 1 and back to 0 shows that the highest level is worked
// out for the present hero and not kept from the one before.
TEST_F(Peak, AHeroOfAnotherClassMayHaveFewerLevels) {
  static const Growing feature{{.function = FunctionId{9999}, .row = [](int, int level) {
                                  return level <= (PlayerPool.getHero()->job ? 3 : 5) ? mydb_peakexp_tbl[level] : TableRow();
                                }}};
  for (const auto& [job, levels] : {std::pair(0, 5), {1, 3}, {0, 5}}) {
    PlayerPool.getHero()->job = job;
    EXPECT_EQ(feature.highest(), levels);
  }
}

TEST_F(Peak, ItOpensWhereSomethingCanStillRise) {
  constexpr int point = 803454, book = 803471;
  // Without points and books he can't pay for a talent. The screen must still choose 破军, the first
  // place below its highest level, so the choice doesn't depend on what he can afford.
  for (const int item : {point, book}) spend(*player, {{item, static_cast<int>(heldOf(item))}});
  set(godWeapon, {{0, godWeapon.highest(0)}, {1, godWeapon.highest(1)}, {2, 1}, {3, 1}});
  open("GodSoldier_Main");
  EXPECT_TRUE(reads("当前效果：") && reads("破军1")) << "the weapon can't, nor can the first talent";
}

TEST_F(Peak, AllThatATalentWantsIsInSight) {
  set(godWeapon, {{0, 10}});
  open("GodSoldier_Main");
  tap("巅峰天赋");
  tap("巅峰神兵");
  ASSERT_TRUE(reads("巅峰不屈达到1级"));
  const auto& conditions = dynamic_cast<const Scroll&>(*shown("attributes"));
  // A scroll is at its start and its end at once when its content fits without scrolling, so no
  // condition is hidden.
  EXPECT_TRUE(conditions.atStart() && conditions.atEnd());
  EXPECT_FALSE(reads("学习天赋"));
}

TEST_F(Peak, ATalentTakesPointsAndBooks) {
  constexpr int book = 803471, point = 803454;
  set(godWeapon, {{1, 3}, {2, 0}});
  // The levels have just been set by hand. Telling the strength now gives the later comparison a
  // starting value that includes them.
  tellStrength(*player);
  open("GodSoldier_Main");
  tap("破军");
  EXPECT_TRUE(reads("学习后效果："));
  const int earned = godWeapon.level(pointsEarned);
  // A point that is given raises the total ever earned as well as the number held. Learning then
  // takes 2 points and a book from what is held, so the held amounts are read after this reward.
  reward(*player, {{point}});  // for a quest
  pass(0.1f);
  EXPECT_EQ(godWeapon.level(pointsEarned), earned + 1);
  const std::int64_t points = heldOf(point), books = heldOf(book);
  const std::int64_t strength = PlayerPool.getHero()->nFighting, promised = powerOf(2, 1);
  tap("学习天赋");
  pass(0.2f);
  EXPECT_EQ(PlayerPool.getHero()->nFighting, strength + promised);
  EXPECT_EQ(godWeapon.level(2), 1);
  EXPECT_EQ(heldOf(point), points - 2);
  EXPECT_EQ(heldOf(book), books - 1);
  EXPECT_TRUE(reads("下阶效果："));
}

TEST_F(Peak, ACircleIsCultivatedUntilItsEyeHoldsItBack) {
  constexpr int material = 808211;
  set(magicCircles, {{1, 4}, {11, 1}, {21, 0}});
  // There is plenty of material, so what stops the cultivation at level 5 is the eye, which is
  // kept at place 11 and stands at 1.
  reward(*player, {{material, 100}});
  pass(0.2f);
  open("Fazhen_Main");
  tap("坐骑法阵");
  tap("一键培养");
  pass(0.5f);
  EXPECT_TRUE(reads("取消培养"));
  const NodeRef bar = findScreen("Fazhen_Main")->root()->find("cultivation");
  // Half a second after the tap the steps are still running. Just one gain may be on the bar, or
  // the steps would overlap.
  EXPECT_EQ(std::ranges::count_if(bar->children(), [](const auto& part) { return withWords("进度+20", *part); }), 1)
      << "one gain after the other";
  pass(10);
  EXPECT_EQ(magicCircles.level(1), 5);
  EXPECT_TRUE(reads("阵眼突破2级后可继续提升等级"));
  EXPECT_FALSE(magicCircles.canGrow(1));
}

TEST_F(Peak, NoStepOfACircleIsAskedForThatHeCantPay) {
  constexpr int material = 808211;
  set(magicCircles, {{1, 1}, {11, 1}, {21, 0}});
  // Clears the bag first, so the reward below covers two steps exactly.
  drop(material);
  const int price = static_cast<int>(magicCircles.costs(1)[0].needed);
  reward(*player, {{material, 2 * price}});
  int steps = 0;
  player->on<dungeons::stFaZhenOperate>([&](const auto&) {  // the server sends the price after the result
    ++steps;
    // The progress of a circle is stored like a level, at circleProgress plus the number of the
    // circle.
    levelsOf(*player, magicCircles)[circleProgress + 1] += 20;
    tellGrown(*player, magicCircles);
    // The result has been told before the price is taken. When it arrives, the client may still
    // count the old amount of material, and yet it must not ask for a third step.
    return pay(*player, {{material, price}});
  });
  pass(0.2f);
  open("Fazhen_Main");
  tap("坐骑法阵");
  tap("一键培养");
  pass(2);
  EXPECT_EQ(steps, 2);
  EXPECT_TRUE(reads("道具不足，进阶失败"));
  EXPECT_FALSE(reads("取消培养"));
}

TEST_F(Peak, TheTraitsOfACircleMakeMoreOfIt) {
  constexpr int life = 560, defence = 18;  // gain of each level; from the third level on, the defence is 3% higher
  EXPECT_EQ(magicCircles.gives(1, 2).at(ATAT_PHYDEF_MAX), 2 * defence);
  // Three levels give 3 * 18 = 54, and 3% more makes 55.62, which counts as 56. At level 2 the
  // trait is still absent and the sum is a plain 36.
  EXPECT_EQ(magicCircles.gives(1, 3).at(ATAT_PHYDEF_MAX), 56);
  EXPECT_EQ(magicCircles.gives(1, 3).at(ATAT_HP), 3 * life);
}

// The button that activates a circle then cultivates it, until no material is left.
TEST_F(Peak, WhoWakesACircleWithADoubleTapSpendsNothingOnIt) {
  constexpr int material = 808211;
  set(magicCircles, {{1, 0}, {11, 0}});
  reward(*player, {{material, 100}, {circleEyes.costs(eyeOf(1))[0].item, 100}});
  pass(0.2f);
  open("Fazhen_Main");
  tap("坐骑法阵");
  const Node* act = withWords("激活", *findScreen("Fazhen_Main")->root());
  ASSERT_TRUE(act);
  // Keeps the point instead of the node, since the second touch must land on the same spot
  // whatever button is there by then.
  const Vec2 button = act->screenPoint(act->centre());
  tapAt(button);
  pass(0.2f);
  ASSERT_EQ(circleEyes.level(eyeOf(1)), 1);
  EXPECT_EQ(magicCircles.level(1), 1) << "the level that he has read beside the button";
  EXPECT_FALSE(reads("未激活"));
  const std::int64_t left = heldOf(material);
  touch(button);
  pass(1);
  EXPECT_EQ(heldOf(material), left);
}

TEST_F(Peak, AnEyeIsReadAndRaisedOnce) {
  set(magicCircles, {{1, 12}, {11, 3}});
  const Cost cost = circleEyes.costs(eyeOf(1))[0];
  reward(*player, {{cost.item, 50}});
  pass(0.2f);
  open("Fazhen_Main");
  tap("坐骑法阵");
  tap(Tag("eye"));
  pass(0.2f);
  const Node* title = withWords("坐骑之灵", stage());
  ASSERT_TRUE(title);
  // The upper edge of the title in screen coordinates, where y grows upwards. It has to lie below
  // the design height, or the window would stick out at the top.
  const float top = title->screenPoint({0, title->size().height}).y;
  EXPECT_LT(top, designSize.height);
  const std::int64_t held = heldOf(cost.item);
  tap(Tag("upgrade"));
  pass(0.3f);
  EXPECT_EQ(circleEyes.level(eyeOf(1)), 4);
  EXPECT_EQ(heldOf(cost.item), held - cost.needed);
  EXPECT_FALSE(reads("坐骑之灵"));
  tap(Tag("eye"));
  pass(0.2f);
  EXPECT_TRUE(reads("Lv.4"));
  set(magicCircles, {{11, 5}});
  EXPECT_TRUE(reads("Lv.5")) << "the news comes while he reads";
  tapAt({20, 20});
  pass(0.2f);
  EXPECT_FALSE(reads("坐骑之灵"));
}

// The display button works as a switch: the second tap takes the circle away again, and 0 means
// that none is shown.
TEST_F(Peak, OneCircleIsShownAtATime) {
  constexpr Tag show = "display";
  set(magicCircles, {{30, 1}});
  open("Fazhen_Main");
  tap("光翼法阵");
  tap(show);
  pass(0.2f);
  EXPECT_EQ(shownCircle(), 2);
  tap(show);
  pass(0.2f);
  EXPECT_EQ(shownCircle(), 0);
}

// Works on the client's levels directly, without screen or server. A trait of level 0 means there
// is none: at circle level 2 the first is still to come at 3, and at 50 the third is reached and
// no next one follows.
TEST_F(Peak, TraitsComeWithTheCirclesLevel) {
  const auto tell = [](int level) { levelsOf(magicCircles.rules.function) = {{1, level}}; };
  tell(2);
  EXPECT_EQ(traitOf(1, 1).level, 0);
  EXPECT_EQ(nextTraitOf(1, 1).from, 3);
  tell(18);
  EXPECT_EQ(traitOf(1, 1).level, 2);
  EXPECT_DOUBLE_EQ(traitOf(1, 1).effect, 5.5);
  tell(50);
  EXPECT_EQ(traitOf(1, 1).level, 3);
  EXPECT_EQ(nextTraitOf(1, 1).level, 0);
}

}  // namespace
