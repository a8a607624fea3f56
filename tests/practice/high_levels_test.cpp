// Heroes of the highest levels earn amounts that don't fit into 32 bits.
#include "beginner.h"
#include "practice/spoils.h"
#include "state/generators.h"

namespace {

struct HighLevels : BeginnersClient {};

TEST_F(HighLevels, MonstersBringAllTheExperienceOfTheirTable) {
  begin(0, 300);
  const int monster = Split(exp_table_index(300, 0)["推荐挂机点"], "|")[0];
  const TableRow row = mydb_monster_tbl[monster];
  EXPECT_EQ(experienceOf(*player, monster, row["Level"]), row["Experience"].integer());
}

TEST_F(HighLevels, AFullSpiritTreeGivesWhatItsPageShows) {
  begin(0, 300);
  player->character.grown["generators"][2 + spiritTree] = 1;  // the tree has been growing since 1970
  askForGenerators();
  pass(0.3f);
  const std::int64_t full = capacityOf(spiritTree, 1), before = player->character.experience;
  EXPECT_EQ((*generators)[spiritTree].store, full);
  claimGenerator(spiritTree);
  pass(0.3f);
  EXPECT_EQ(player->character.experience - before, full);
}

}  // namespace
