// The levels of the hero's features, sent by a server that only follows the comments in proto/.
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "state/companions.h"
#include "state/god_suits.h"
#include "state/growing_messages.h"
#include "state/king_forging.h"
#include "state/protection.h"
#include "state/refine.h"
#include "state/resources.h"
#include "state/weapon_souls.h"
#include "test_server.h"

namespace {

// The key in a message isn't always the index the client stores under. Battle patterns and
// blessings are counted from 1, so key 6 lands in place 5. Holy prayer keeps its key, and weapon
// souls keep 7 but move 15 to 8.
TEST_F(TestServer, PlacesAreNamedAsInTheRequests) {
  struct Case {
    equipment::Feature feature;
    int named, place;
  };
  constexpr Case cases[] = {{equipment::BATTLE_PATTERNS, 1, 0}, {equipment::BATTLE_PATTERNS, 6, 5},
                            {equipment::BLESSING, 2, 1},        {equipment::WEAPON_SOULS, 7, 7},
                            {equipment::WEAPON_SOULS, 15, 8},   {equipment::HOLY_PRAYER, 3, 3}};
  for (const auto& [feature, named, place] : cases) {
    equipment::Grown told;
    told.set_function(feature);
    (*told.mutable_levels())[named] = 4;
    tell(told);
    EXPECT_EQ(levelsOf(static_cast<FunctionId>(feature))[place], 4) << feature << " " << named;
    (*told.mutable_levels())[named] = 0;
    // Keys at the ends of int leave no room for arithmetic: taking 1 from the lowest would
    // overflow. Nothing is expected afterwards; the message just has to be survived.
    for (const int absurd : {-1, 0x7fffffff, -0x7fffffff - 1}) (*told.mutable_levels())[absurd] = 1;
    tell(told);
  }
}

// Progress, pills and skills travel in fields of their own. The client keeps progress and pills
// beside the levels, under the special places gathered and pills, while a skill's id and level are
// joined again by slot.
TEST_F(TestServer, WhatIsntALevelHasAName) {
  equipment::Grown told;
  told.set_function(equipment::PARTNER);
  (*told.mutable_levels())[0] = 12;
  (*told.mutable_progress())[0] = 30;
  (*told.mutable_skills())[2] = 105;
  (*told.mutable_skilllevels())[2] = 3;
  told.set_pills(4);
  tell(told);
  // Carries progress alone, so 30 becomes 40 while level 12, the 4 pills and the skill in slot 2
  // must survive.
  equipment::Grown more;
  more.set_function(equipment::PARTNER);
  (*more.mutable_progress())[0] = 40;
  tell(more);  // all other values stay
  EXPECT_EQ(partner.level(), 12);
  EXPECT_EQ(partner.level(gathered), 40);
  EXPECT_EQ(partner.level(pills), 4);
  EXPECT_EQ(partnerSkillIn(2).skillid, 105);
  EXPECT_EQ(partnerSkillIn(2).skilllv, 3);
}

// The client reads correctly what the practice world writes.
TEST_F(TestServer, EveryNoteComesThrough) {
  for (const Growing* feature : everyGrowing()) {
    Levels levels;
    // Neighbouring places get different values, so a place that is shifted or swapped on the way
    // shows up in the comparison.
    for (int place = 0; place < 60; ++place) levels[place] = place + 1;
    levels[pills] = 5;
    levels[brokenThrough] = 6;
    if (feature == &kingForging)
      for (const int line : {0, 5}) {
        levels[affixPlace(3, line)] = 7;
        levels[affixPlace(3, line) + 1] = 8;
      }
    if (feature->rules.function == features::weaponSouls)  // this feature has fewer places
      levels.erase(levels.find(2 * soulPlaces), levels.find(brokenThrough));
    Levels read;
    readGrown(grownMessage(feature->rules.function, levels), read);
    EXPECT_EQ(read, levels) << feature->rules.function;
  }
}

TEST_F(TestServer, AResourceNeedsNoRowInTheItemTable) {
  // Must stay an id without a row in the item table, or the test proves nothing.
  constexpr int unknown = 999'999'001;
  equipment::Resources told;
  (*told.mutable_held())[unknown] = 600;
  tell(told);
  EXPECT_EQ(heldOf(unknown), 600);
}

TEST_F(TestServer, ALevelBeyondTheTablesCountsAsTheHighestKnown) {
  // Has to lie above the last row of every table used below, otherwise there is nothing to limit.
  constexpr int far = 999;
  equipment::RefineLevels refined;
  (*refined.mutable_levels())[EQUIP_POS_GOD] = far;
  tell(refined);
  EXPECT_EQ(RefineInfo->getRefineInfo(EQUIP_POS_GOD), Refining::getRefineMax(EQUIP_POS_GOD));
  dungeons::ThunderSuitLevels thunder;
  (*thunder.mutable_levels())[EQUIP_POS_HEAD] = far;
  tell(thunder);
  EXPECT_EQ(ThunderEquipInfo->getLev(EQUIP_POS_HEAD), ThunderSuit::getLevMax(EQUIP_POS_HEAD));

  equipment::GodSuits suits;
  equipment::GodSuits::Suit& suit = *suits.add_suits();
  // Takes the suit from the first row of the table, so that the base is known and only the level
  // is absurd.
  suit.set_baseid((*mydb_duanzaohecheng_tbl.begin())["合成道具"]);
  suit.set_level(far);
  tell(suits);
  const GodSuit& known = godSuits->front();
  // A row for the stored level and none for the next one prove that it was lowered to exactly the
  // highest, not merely to some valid level.
  EXPECT_TRUE(suitRow(known._baseId, known._level));
  EXPECT_FALSE(suitRow(known._baseId, known._level + 1));

  equipment::Grown companion;
  companion.set_function(equipment::PARTNER);
  (*companion.mutable_skills())[2] = 102;
  (*companion.mutable_skilllevels())[2] = far;
  tell(companion);
  EXPECT_TRUE(huobanskill_tbl_index(102, partnerSkillIn(2).skilllv));
  EXPECT_FALSE(huobanskill_tbl_index(102, partnerSkillIn(2).skilllv + 1));
}

}  // namespace
