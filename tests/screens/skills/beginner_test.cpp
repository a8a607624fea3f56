// How a growing hero gets his skills, and uses them by himself.
#include "beginner.h"
#include "base/red_dots.h"
#include "screens/skills.h"
#include "state/skills.h"

namespace {

constexpr int page = 801031, veinStone = 801054, dog = 30600;

// Plays a hero at an early stage, whose veins, pages and stones each test sets itself.
struct GrowingHero : BeginnersClient {
  // Changes the practice character and also sends the progress to the client, since both sides
  // need the same number of veins. With pages = 0 none are given, which is how a test makes
  // learning fail.
  void has(int dragonVeins, int pages = 10) {
    alter(*player, [=](PracticeCharacter& character) {
      character.gold = 100'000;
      character.dragonVeins = dragonVeins;
      give(character, {veinStone, 10});
      if (pages) give(character, {page, pages});
    });
    logic::HeroRecord hero;
    hero.set_dragonprogress(dragonVeins);
    player->alters(hero);
    pass(0.2f);
  }
  void openVein() {
    PushUI(UI_skillMain(dragonVeins));
    tap(Tag("open vein"));
    pass(0.2f);
  }
  // A pet is listed among the players, and is known by its master's name.
  static bool hasDog() {
    return std::ranges::any_of(PlayerPool.playerList,
                               [](const auto& role) { return role.second->szMasterName == PlayerPool.getHero()->fullname; });
  }
};

TEST_F(GrowingHero, WhatHeLearnsBeforeHeHasASlotStandsInTheFirstThatOpens) {
  begin(1, 10);
  has(0);
  learnSkill(20200);
  pass(0.2f);
  EXPECT_EQ(levelOf(20200), 1);
  EXPECT_FALSE(slotOf(20200));
  openVein();
  EXPECT_EQ(slotOf(20200), 2);
}

TEST_F(GrowingHero, ANewSlotTakesNothingThatHeHasntLearntOrHasTakenOff) {
  begin(1, 10);
  has(0, 0);
  learnSkill(20200);
  pass(0.2f);
  ASSERT_EQ(levelOf(20200), 0) << "he lacks the pages";
  openVein();
  // Level 0 means that nothing was learnt, so the first slot, number 2, has to stay empty.
  EXPECT_FALSE(player->character.skillSlots.contains(2));
  has(1);
  learnSkill(20200);
  pass(0.2f);
  ASSERT_EQ(slotOf(20200), 2);
  // Slot 0 stands for none. The vein opened next brings a further slot, which must not pull the
  // skill back in.
  putSkill(20200, 0);
  pass(0.2f);
  openVein();
  EXPECT_FALSE(slotOf(20200));
}

TEST_F(GrowingHero, ATaoistHasHisDogBesideHimOnEachMap) {
  begin(2, 18);
  has(5);
  EXPECT_FALSE(hasDog());
  learnSkill(dog);
  pass(5);
  EXPECT_TRUE(hasDog());
  player->takenTo(1008, {30, 30});
  arrive();
  // A dog called on the old map may have used up the skill, so the hero needs time to call again.
  pass(25);  // longer than the cool-down of the call
  EXPECT_TRUE(hasDog());
}

TEST_F(GrowingHero, WhatHeCanLearnIsDottedAllTheWay) {
  constexpr int allVeins = 9;
  const char* const entry = "g_DragUpdateStatus";
  begin(2, 18);
  // With all veins open there is none left to dot, so the dot of the entry can only come from a
  // skill.
  has(allVeins, 0);
  EXPECT_FALSE(hasRedDot(entry)) << "he lacks the pages";
  has(allVeins);
  EXPECT_TRUE(hasRedDot(entry));
  PushUI(UI_skillMain(dragonVeins));
  EXPECT_TRUE(shows("skills dot"));
  EXPECT_FALSE(shows("veins dot"));
}

}  // namespace
