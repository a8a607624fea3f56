#include "state/king_forging.h"

#include "base/random.h"
#include "practice/growing.h"
#include "proto/equipment.pb.h"

namespace {

int rollAffix(int job) {
  std::vector<int> possible;
  for (const TableRow row : mydb_duanzaoskill_tbl)
    if (row["职业"] == 3 || row["职业"] == job) possible.push_back(row.key());
  return possible[randomNumber(0, static_cast<int>(possible.size()) - 1)];
}

const Feature forging{[](Player& player) {
  if (levelsOf(player, kingForging).empty())
    levelsOf(player, kingForging) = {{0, 5}, {1, 2}, {affixPlace(0, 0), 6}};
  tellGrown(player, kingForging);
  player.on<equipment::KingForge>([&player](const equipment::KingForge& request) {
    const int position = request.pos(), line = request.line();
    if (position < 0 || position > 7 || line < 0 || line >= affixLines) return;
    std::map<int, int>& levels = levelsOf(player, kingForging);
    const int place = affixPlace(position, line);
    constexpr int notEnough = 40006;
    bool done = false;
    if (request.opttype() == EKDOT_LEVELUP) {
      done = raise(player, kingForging, position);
    } else if (request.opttype() == EKDOT_SAVE) {
      done = levels[place + 1] != 0;
      if (done) levels[place] = std::exchange(levels[place + 1], 0);
    } else if (levels[position] >= levelOfLine(position, line) &&
               pay(player, {refreshCost(position, line)})) {
      levelsOf(player, kingForging)[place + 1] = rollAffix(player.character.job);
      done = true;
    }
    tellGrown(player, kingForging, done ? 0 : notEnough);
  });
}};

}  // namespace
