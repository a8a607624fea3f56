/*
 * Gives the hero his powers and raises them on request. When a player joins, a power without
 * levels gets its first entry and the client is told; wings are tried then and again at each new
 * level. A request goes through raise(), and tell() sends its refusal along with the levels.
 */
#include "state/powers.h"

#include "practice/belongings.h"
#include "practice/growing.h"
#include "practice/levels.h"
#include "proto/equipment.pb.h"

namespace {

const Table mydb_hunshou_tbl{"hunshou"};

// Gives the hero the souls that a soul beast leaves.
void takeSoul(Player& player, int monster) {
  const TableRow beast = mydb_monster_tbl[monster];
  // A beast of level 30 brings 10 * 30 = 300, but only if its map has a row in hunshou.
  if (mydb_hunshou_tbl.has(beast["MapID"])) reward(player, {{GRT_SOUL, 10 * int(beast["Level"])}});
}

void tell(Player& player, const Growing& power, Refusal refusal = Refusal::none) {
  std::map<int, int>& levels = levelsOf(player, power);
  // The wings that are shown follow the level each time it is told.
  if (power.rules.function == features::wings) levels[shownWings] = levels[0];
  tellGrown(player, power, refusal);
}

// Once the hero's level allows wings, he has the first ones. The menu leads to their page only from then on.
void giveWings(Player& player) {
  const Growing& wings = powerOf(features::wings).growing;
  const TableRow first = wings.rules.row(0, 1);
  int& level = levelsOf(player, wings)[0];
  if (level > 0 || !first || player.character.level < wings.rules.heroLevel(first)) return;
  level = 1;
  tell(player, wings);
  tellStrength(player);
}

const Feature feature{[](Player& player) {
  for (const Power& power : powers()) {
    std::map<int, int>& levels = levelsOf(player, power.growing);
    // Asks for 2 to 6 levels, depending on the power: function 13 makes 2 + 13 % 5 = 5. Without
    // abs, a negative id could bring the number below 2.
    if (levels.empty()) levels[0] = fromBefore(player.character, 2 + std::abs(power.growing.rules.function) % 5);
    tell(player, power.growing);
  }
  giveWings(player);
  eachLevel(player, [&player] { giveWings(player); });
  player.listen(player.slays, [&player](int monster) { takeSoul(player, monster); });
  player.on<equipment::RaisePower>([&player](const equipment::RaisePower& request) {
    for (const Power& power : powers())
      if (power.growing.rules.function == static_cast<FunctionId>(request.function()))
        tell(player, power.growing, raise(player, power.growing, 0));
  });
}};

}  // namespace
