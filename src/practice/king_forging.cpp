/*
 * Raises the forging level of a position, rolls affixes for its lines and saves them. A roll is
 * only an offer: it waits next to the line's present affix, which stays until the player saves the
 * new one.
 */
#include "state/king_forging.h"

#include "base/random.h"
#include "practice/growing.h"
#include "proto/equipment.pb.h"

namespace {

int rollAffix(int job) {
  std::vector<int> possible;
  // Rows with job 3 fit each job.
  for (const TableRow row : mydb_duanzaoskill_tbl)
    if (row["是否显示"] == 1 && (row["职业"] == 3 || row["职业"] == job)) possible.push_back(row.key());
  return anyOf(possible);
}

const Feature forging{[](Player& player) {
  startGrowing(player, kingForging, {{0, 5}, {1, 2}, {affixPlace(0, 0), 6}});
  player.on<equipment::KingForge>([&player](const equipment::KingForge& request) {
    const int position = request.pos(), line = request.line();
    if (position < 0 || position > 7 || line < 0 || line >= affixLines()) return;
    std::map<int, int>& levels = levelsOf(player, kingForging);
    const int place = affixPlace(position, line);
    Refusal refusal = Refusal::notPossible;
    if (request.opttype() == EKDOT_LEVELUP) {
      refusal = raise(player, kingForging, position);
    } else if (request.opttype() == EKDOT_SAVE) {
      // With no roll waiting, the entry is 0 and the refusal stays as it was set.
      if (levels[place + 1]) {
        levels[place] = std::exchange(levels[place + 1], 0);
        refusal = Refusal::none;
      }
    } else if (kingForging.rules.row(position, levels[position])["解锁词条数"] > line) {
      // Lines count from 0, so two unlocked lines are 0 and 1. A new roll replaces one that still
      // waits.
      refusal = pay(player, {refreshCost(position, line)});
      if (refusal == Refusal::none) levels[place + 1] = rollAffix(player.character.job);
    }
    tellGrown(player, kingForging, refusal);
  });
}};

}  // namespace
