/*
 * Answers the requests to fuse, awaken, split and cast the king's equipment, and keeps the
 * client's user config. Fusion and casting levels belong to a place and lie in maps of the
 * character, while the awakening level lies in the item itself. The two meet in awakening, which
 * asks for a fusion level at the place where the item is worn. Each action checks first, then
 * charges, and changes a level only when the charge went through.
 */
#include "state/king_equipment.h"

#include "base/globals.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "state/amounts.h"

namespace {

Refusal fuse(Player& player, const equipment::stQueryFusion& query) {
  const int position = static_cast<int>(query.pos()), level = levelIn(player.character, fusion, position);
  const std::vector<Cost> costs = costsOf(player, fusion, position);
  // An empty list of costs means that no level is left. This must come before `costs[0]` is read.
  if (costs.empty() || std::cmp_greater_equal(position, kingSlots)) return Refusal::atTheTop;
  // At levels 0, 10, 20 and so on the step takes pieces that the player picked; at the others it
  // takes the listed costs.
  const bool takesPieces = level % 10 == 0;
  if (takesPieces && query.itemid_size() < costs[0].needed) return Refusal::itemsShort;
  const Refusal refusal = takesPieces ? chargePieces(player, {query.itemid().begin(), query.itemid().end()}) : pay(player, costs);
  if (refusal != Refusal::none) return refusal;
  ++levelsOf(player, fusion)[position];
  return Refusal::none;
}

void tellAwakened(Player& player, Refusal refusal) {
  equipment::Awakened told;
  told.set_errorcode(static_cast<int>(refusal));
  player.reply(told);
}

void awaken(Player& player, std::int64_t id) {
  const auto item = player.character.items.find(id);
  if (item == player.character.items.end()) return tellAwakened(player, Refusal::notThere);
  const std::optional<WearPlace> place = placeOf(item->second.dwBaseID);
  // `_Parm8` is the awakening level, so this is the row of the level to be reached. It is empty at
  // the top, which is refused below.
  const TableRow next = awakeningOf(item->second, item->second._Parm8 + 1);
  if (!place) return tellAwakened(player, Refusal::notPossible);
  if (levelIn(player.character, fusion, place->position) < globalValue(Global::fusionLevelToAwaken))
    return tellAwakened(player, Refusal::notFused);
  const Refusal refusal = next ? charge(player, {{next["觉醒材料消耗"], next["消耗数量"]}}) : Refusal::atTheTop;
  if (refusal != Refusal::none) return tellAwakened(player, refusal);
  alter(player, [id](PracticeCharacter& character) { ++character.items[id]._Parm8; });
  tellAwakened(player, Refusal::none);
}

void split(Player& player, std::int64_t id) {
  const auto item = player.character.items.find(id);
  // An item that was never awakened has nothing to give back.
  if (item == player.character.items.end() || item->second._Parm8 == 0) return tellAwakened(player, Refusal::notPossible);
  const int price = awakeningOf(item->second, item->second._Parm8)["拆分消耗元宝"];
  if (const Refusal refusal = charge(player, {{GRT_YB, price}}); refusal != Refusal::none) return tellAwakened(player, refusal);
  alter(player, [id](PracticeCharacter& character) {
    ItemRecord& piece = character.items[id];
    // The copy still carries the old level, from which the returned materials are worked out after
    // the piece is set to zero.
    const ItemRecord before = piece;
    piece._Parm8 = 0;
    for (const auto& [material, count] : awakeningCost(before)) give(character, {material, countOf(count)});
  });
  tellAwakened(player, Refusal::none);
}

// Takes a step of casting. Once the progress is full, one more step ends the stage or the level.
Refusal cast(Player& player, int slot) {
  if (slot < 0 || slot >= kingSlots) return Refusal::notPossible;
  std::map<int, int>& levels = levelsOf(player, kingCasting);
  // Progress, stages and levels share one map and are told apart by the offset of their keys.
  // References into it stay valid when `levels[slot]` adds an entry.
  int &progress = levels[castProgress + slot], &stages = levels[castStages + slot];
  const TableRow step = castingStep(slot, stages, levels[slot]);
  if (!step) return Refusal::atTheTop;
  if (const Refusal refusal = pay(player, castingCosts(step, progress)); refusal != Refusal::none) return refusal;
  // The step that ends a stage is paid like the others: with a full progress of 5, five steps fill
  // it and the sixth moves on.
  if (progress < step["总进度值"]) {
    ++progress;
    return Refusal::none;
  }
  progress = 0;
  // Stages rise until they are done and aren't reset, so from then on each full progress raises
  // the level.
  ++(stages < ECKUPT_DONE ? stages : levels[slot]);
  return Refusal::none;
}

const Feature kingEquipment{[](Player& player) {
  // Place 0 at level 9 pays the listed costs for its next step, while place 4 at level 10 needs
  // pieces.
  startGrowing(player, fusion, {{0, 9}, {1, 3}, {4, 10}, {5, 1}, {6, 0}});
  startGrowing(player, kingCasting,
               {{0, 3},
                {4, 1},
                {castProgress, 6},
                {castProgress + 1, 2},
                {castStages, ECKUPT_DONE},
                {castStages + 1, 2},
                {castStages + 4, ECKUPT_DONE},
                {castStages + 5, ECKUPT_DONE}});
  const auto tellConfig = [&player](std::uint32_t config) {
    logic::UserConfig told;
    told.set_config(config);
    player.reply(told);
  };
  // This refers to the saved entry itself, so the handler below can still write to it after this
  // function has returned.
  int& config = player.character.grown["user config"][0];
  tellConfig(static_cast<std::uint32_t>(config));

  player.on<equipment::stQueryFusion>(
      [&player](const equipment::stQueryFusion& query) { tellGrown(player, fusion, fuse(player, query)); });
  player.on<equipment::stQueryAwaken>([&player](const equipment::stQueryAwaken& query) { awaken(player, query.nitemi64id()); });
  player.on<equipment::stQueryAwakenResole>(
      [&player](const equipment::stQueryAwakenResole& query) { split(player, query.nitemi64id()); });
  player.on<equipment::KingCast>(
      [&player](const equipment::KingCast& request) { tellGrown(player, kingCasting, cast(player, request.slot())); });
  player.on<logic::ChangeUserConfig>([&config, tellConfig](const logic::ChangeUserConfig& change) {
    config = static_cast<int>(change.config());
    tellConfig(change.config());
  });
}};

}  // namespace
