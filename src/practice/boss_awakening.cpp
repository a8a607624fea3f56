// Boss awakening in the practice world. For a veteran two bosses are awake on the third day, and one more has fallen.
#include "practice/boss_awakening.h"

#include "base/globals.h"
#include "practice/changes.h"
#include "practice/deeds.h"
#include "practice/editions.h"
#include "practice/recharges.h"
#include "proto/games.pb.h"
#include "state/activities.h"
#include "state/bosses.h"

namespace {

const Table tiers{"bosshuanxing"};
// Finds a tier by its condition and its number, which counts from 1. A missing row is false, and
// the loops below take it as the end of the tiers.
const TableIndex tierOf{tiers, {"条件类型", "条件档位"}};

// The types between these names are in use too: the loops run from 1 to 8, and valueOf() handles
// unnamed ones after its switch.
enum Condition { monsters = 1, bosses, recharged = 4, spent, logins = 8, end };
// Indexed by condition, so the first entry only fills the place of 0.
constexpr int slainBefore[] = {0, 812, 6};

std::map<int, int>& slain(PracticeCharacter& character) {  // by condition
  return doneIn(editionOf(character), character.grown["awakening"]);
}
std::map<int, int>& fallen(PracticeCharacter& character) {  // by their places
  return doneIn(editionOf(character), character.grown["awakened bosses"]);
}

int valueOf(PracticeCharacter& character, int type) {
  const Edition now = editionOf(character);
  switch (type) {
    case monsters:
    case bosses: return fromBefore(character, slainBefore[type]) + slain(character)[type];
    case recharged: return earlierToday(character) + rechargedSince(now.begins, character);
    case spent: return spentSince(now.begins, character);
    // For other players this goes on past the switch, where logins are counted as deeds. A case
    // added below it would need a break here.
    case logins:
      if (character.veteran) return now.present();
  }
  if (!character.veteran) return deedsSince(now.begins, character, tierOf(type, 1)["条件说明"]);
  int last = 0;  // the last tier: veterans get nearer to it each day, and reach it on the last day
  while (tierOf(type, last + 1)) ++last;
  // If the last tier needs 50, day 3 of 7 gives 50 * 3 / 7 = 21. Multiplying first keeps the
  // fraction from becoming 0.
  return static_cast<int>(tierOf(type, last)["条件需要数值"]) * now.present() / now.days;
}
int tiersReached(PracticeCharacter& character, int type) {
  // Stops at the first tier that is missing or not reached. With tiers at 10, 20 and 50, a value
  // of 25 gives 2.
  int tier = 0;
  while (tierOf(type, tier + 1) && valueOf(character, type) >= tierOf(type, tier + 1)["条件需要数值"]) ++tier;
  return tier;
}

std::vector<ActivityCellRecord> offers() { return g_OprateCellData_Empty(globalValue(Global::bossAwakeningActivity)); }

void tell(Player& player) {
  games::Awakening state;
  for (int type = monsters; type < end; ++type) {
    auto& condition = *state.add_conditioninfos();
    condition.set_type(type);
    condition.set_val(valueOf(player.character, type));
    condition.set_curindex(tiersReached(player.character, type));
  }
  state.set_totalpoint(awakeningPoints(player.character));
  for (int boss = 1; boss <= std::ssize(offers()); ++boss) {
    auto& known = *state.add_bossstateinfos();
    known.set_nindex(boss);
    // Bosses are numbered from 1 by their place among the offers, and countKill() uses the same
    // numbers.
    known.set_dead(fromBefore(player.character, boss == 1) || fallen(player.character).contains(boss));
  }
  player.reply(state);
}

void countKill(PracticeCharacter& character, int monster) {
  // Counted before the points are compared below, so this very kill can earn the points that its
  // boss needs. A boss counts under both conditions.
  ++slain(character)[monsters];
  if (mydb_boss_tbl.has(monster)) ++slain(character)[bosses];
  const std::vector<ActivityCellRecord> all = offers();
  for (int i = 0; i < std::ssize(all); ++i)
    if (all[i].row()["关键字2|key2"] == monster && awakeningPoints(character) >= all[i].row()["关键字1|key1"])
      fallen(character)[i + 1] = 1;
}

const Feature awakening{[](Player& player) {
  const auto tellHim = [&player] { tell(player); };
  player.on<games::QueryAwakening>([=](const auto&) { tellHim(); });
  tellHim();
  // Compares the day and the logins, so the state is also told when midnight passes without any
  // kill or payment.
  tellWhenever(player, [&player] { return std::pair(today(), valueOf(player.character, logins)); }, tellHim);
  player.listen(player.spends, tellHim);
  player.listen(player.pays, [=](const Payment&) { tellHim(); });
  player.listen(player.slays, [&player](int monster) {
    countKill(player.character, monster);
    tell(player);
  });
}};

}  // namespace

int awakeningPoints(PracticeCharacter& character) {
  int sum = 0;
  for (int type = monsters; type < end; ++type)
    for (int tier = tiersReached(character, type); tier > 0; --tier) sum += static_cast<int>(tierOf(type, tier)["唤醒点数"]);
  return sum;
}
