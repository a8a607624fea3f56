/*
 * Splits the stage's table cell into entries of item, amount and class, and keeps those for the
 * hero's own class.
 */
#include "screens/dungeons/stage_drops.h"

#include "base/text.h"
#include "state/dungeons.h"
#include "world/roles.h"

std::vector<Reward> stageDrops(int onlyId) {
  std::vector<Reward> drops;
  for (const Cell entry : Split(mydb_pinsinfo_tbl[onlyId]["奖励显示"], "|"))
    if (const Pieces parts = Split(entry, "-"); !parts[2].empty() && parts[2] == PlayerPool.getHero()->job)
      drops.push_back({parts[0], parts[1].number()});
  return drops;
}
