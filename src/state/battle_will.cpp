/*
 * Mirrors the server's state of the battle will and casts its skill. useBattleWill() reads that
 * state, the hero and the present foe, then sends either a cast or a question.
 */
#include "state/battle_will.h"

#include <algorithm>

#include "base/globals.h"
#include "base/messages.h"
#include "base/tables.h"
#include "base/text.h"
#include "proto/fight.pb.h"
#include "state/fighting.h"
#include "state/peak.h"
#include "state/skills.h"
#include "world/roles.h"

namespace {

const Table mydb_zhanyi_tbl{"zhanyi"}, mydb_zhanyiskill_tbl{"zhanyiskill"};
const TableIndex zhanyi_tbl_index{mydb_zhanyi_tbl, {"阶段"}};

const OnRecord<fight::BattleWill> told{[](const fight::BattleWill& told) {
  *battleWill = {told.zhanyival(), told.zhanyiangerval(), told.awake(), told.bzhanyieff()};
  battleWillChanged();
}};

}  // namespace

int BattleWill::stageStarts(int stage) const { return zhanyi_tbl_index(stage)["所需战意"]; }
// At least 1, because with a limit of 0 an empty gauge would count as full.
int BattleWill::full() const { return std::max<int>(globalValue(Global::fullBattleWill), 1); }

void useBattleWill() {
  if (battleWill->zhanyiAngerVal < battleWill->full() || !battleWill->bZhanyiEff) return void(send(fight::AskBattleWill()));
  constexpr const char* columns[] = {"怒气_战", "怒气_法", "怒气_道"};
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  // Caps the row at the table's size: with 10 rows, an intent of 12 uses row 10.
  const int highest = static_cast<int>(mydb_zhanyiskill_tbl.size());
  const Pieces skill = Split(mydb_zhanyiskill_tbl[std::min(warIntent(), highest)][columns[hero->job]], "-");
  const RoleRef<Role> target = presentFoe();  // never a friend, even if the player has selected one
  // Without a foe, the skill is aimed at the hero's own cell and he doesn't turn.
  const MapCell cell = target ? target->logicPos : hero->logicPos;
  if (target) hero->face(cell);
  fight::CastBattleWill cast;
  cast.set_skillrow(skill_table_index(skill[0], skill[1]).key());
  cast.set_target(target->id);
  cast.set_dstx(cell.x);
  cast.set_dsty(cell.y);
  send(cast);
}
