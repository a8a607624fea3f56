// Cards, the bonds and cells of treasures, and gold weapons in the practice world.
#include "state/god_weapons.h"

#include <algorithm>

#include "practice/belongings.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "proto/dungeons.pb.h"
#include "state/cards.h"

namespace {

// The bonds of a veteran: two in progress, and a complete one. The key of a bond's level is ten times its id. The following keys
// are for its slots: how many treasures have counted for each.
const std::map<int, int> bondsAtFirst{{10, 2}, {11, 2}, {12, 1}, {13, 2}, {14, 2}, {15, 1}, {16, 1}, {20, 3}, {21, 3},
                                      {22, 3}, {23, 3}, {24, 3}, {25, 3}, {26, 3}, {30, 1}, {31, 0}, {32, 1}, {33, 1}};
// Open cells, by position * 100 + cell.
const std::map<int, int> cellsAtFirst{{801, 1}, {901, 1}, {1001, 1}};
const std::map<int, int> cardsAtFirst{{1, 3}, {2, 4}, {3, 8}, {6, 2}, {7, 1}, {10, 1}, {13, 2}};

std::map<int, int>& bondsOf(Player& player) { return player.character.grown[treasureBonds]; }
std::map<int, int>& cellsOf(Player& player) { return player.character.grown["29"]; }

void tellBonds(Player& player) {
  dungeons::TreasureBonds told;
  for (const int bond : MagicWeapon.GetAllFetterIds()) {
    dungeons::TreasureBonds::Bond& entry = *told.add_bonds();
    entry.set_id(bond);
    entry.set_level(bondsOf(player)[bond * 10]);
    for (int slot = 1; slot <= TreasureBonds::slots; ++slot) entry.add_taken(bondsOf(player)[bond * 10 + slot]);
  }
  player.reply(told);
}
void tellCells(Player& player) {
  dungeons::TreasureCells told;
  for (const auto& [place, open] : cellsOf(player)) {
    if (!open) continue;
    dungeons::TreasureCells::Cell& cell = *told.add_open();
    cell.set_ntype(place / 100);
    cell.set_npos(place % 100);
  }
  player.reply(told);
}

// Earlier versions had ten cells for each kind, of which most couldn't be filled. If a hero has opened some of those that are gone,
// their treasures go into his bag, together with the stones that the cells have cost.
void closeFormerCells(Player& player) {
  constexpr int formerly = 10;
  alter(player, [&](PracticeCharacter& character) {
    for (auto& [id, item] : character.items)
      if (const auto place = placeOf(item.dwBaseID);
          place && item.btLocation == LocationType::TREASURE_CELL &&
          item.btIndex > InsideMagicExtractInfo.count(static_cast<EquipPos>(place->position)))
        item.btLocation = LocationType::BAG;
    for (const TreasureKind& kind : treasureKinds)
      for (int cell = InsideMagicExtractInfo.count(kind.position) + 1; cell <= formerly; ++cell)
        if (const auto closed = cellsOf(player).extract(kind.position * 100 + cell); closed && closed.mapped())
          give(character, {items::extractingStone, 2 * cell * (cell + 1)});
  });
}

// Counts a treasure that has been taken apart for each bond that still needs it. A bond rises once all its slots are lit.
void takenApart(Player& player, int item) {
  std::map<int, int>& levels = bondsOf(player);
  for (const int bond : MagicWeapon.GetAllFetterIds()) {
    const std::vector<int> items = MagicWeapon.GetItems(bond);
    const auto slot = std::ranges::find(items, item) - items.begin();
    int& level = levels[bond * 10];
    level = std::max(level, 1);
    if (slot == std::ssize(items) || levels[bond * 10 + static_cast<int>(slot) + 1] >= level) continue;
    ++levels[bond * 10 + static_cast<int>(slot) + 1];
    if (bondIn(levels, bond).lit == TreasureBonds::slots && level < TreasureBonds::highestLevel) ++level;
  }
  tellBonds(player);
}

Refusal gild(Player& player, std::int64_t id) {
  const auto weapon = player.character.items.find(id);
  if (weapon == player.character.items.end()) return Refusal::notThere;
  const TableRow row = mydb_goldweapon_tbl[weapon->second.dwBaseID];
  if (!row || weapon->second.EatLevel) return row ? Refusal::atTheTop : Refusal::notPossible;
  if (const Refusal refusal = charge(player, {{dragonSteel, row["数量"]}}); refusal != Refusal::none) return refusal;
  alter(player, [id](PracticeCharacter& character) { character.items[id].EatLevel = 1; });
  player.reply(dungeons::WeaponGilded());
  return Refusal::none;
}

const Feature godWeapons{[](Player& player) {
  if (bondsOf(player).empty()) bondsOf(player) = fromBefore(player.character, bondsAtFirst);
  if (cellsOf(player).empty()) cellsOf(player) = fromBefore(player.character, cellsAtFirst);
  closeFormerCells(player);
  tellBonds(player);
  tellCells(player);
  startGrowing(player, cards, cardsAtFirst);
  player.listen(player.takesApart, [&player](int item) { takenApart(player, item); });
  player.on<dungeons::RaiseCard>(
      [&player](const dungeons::RaiseCard& request) { tellGrown(player, cards, raise(player, cards, request.cardid())); });
  player.on<dungeons::GildWeapon>([&player](const auto& request) { return gild(player, request.i64itemid()); });
  player.on<dungeons::UnlockTreasureCell>([&player](const dungeons::UnlockTreasureCell& request) {
    const auto [item, count] = InsideMagicExtractInfo.price(static_cast<EquipPos>(request.ntype()), request.npos());
    int& open = cellsOf(player)[request.ntype() * 100 + request.npos()];
    if (!item || open) return open ? Refusal::alreadyHad : Refusal::notPossible;
    const Refusal refusal = charge(player, {{item, static_cast<int>(count)}});
    if (refusal != Refusal::none) return refusal;
    open = 1;
    tellCells(player);
    return Refusal::none;
  });
}};

}  // namespace

BondReached bondIn(const std::map<int, int>& kept, int bond) {
  const auto at = [&](int place) { return levelAt(kept, bond * 10 + place); };
  BondReached reached{std::max(at(0), 1)};
  for (int slot = 1; slot <= TreasureBonds::slots; ++slot) reached.lit += at(slot) >= reached.level;
  return reached;
}
