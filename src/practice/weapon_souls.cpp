/*
 * Raises the souls of weapon positions by paid refining. Each payment adds progress, and a full
 * bar raises the level by one. One map holds both numbers: the level under the place, the progress
 * under soulPlaces plus the place.
 */
#include "state/weapon_souls.h"

#include <algorithm>

#include "practice/growing.h"
#include "proto/equipment.pb.h"

namespace {

Refusal refine(Player& player, const equipment::RefineSoul& request) {
  // For an unknown position, find() returns the end, which the next line recognises as soulPlaces.
  const int place = static_cast<int>(std::ranges::find(soulPositions, request.position()) - soulPositions);
  if (place == soulPlaces || request.kind() < 1 || request.kind() > 2) return Refusal::notPossible;
  std::map<int, int>& levels = levelsOf(player, weaponSouls);
  const TableRow next = weaponSouls.rules.row(place, levels[place] + 1);
  if (!next) return Refusal::atTheTop;
  if (const Refusal refusal = pay(player, {soulCost(next, request.kind())}); refusal != Refusal::none) return refusal;
  int& progress = levels[soulPlaces + place];
  progress += soulProgress(next, request.kind());
  if (progress >= next["进度条总值"]) {
    // The surplus is carried over: 95 plus 10 with a total of 100 leaves 5.
    progress -= int(next["进度条总值"]);
    ++levels[place];
  }
  return Refusal::none;
}

const Feature souls{[](Player& player) {
  startGrowing(player, weaponSouls, {{0, 12}, {1, 4}, {2, 1}, {4, 34}, {5, 10}, {soulPlaces, 60}, {soulPlaces + 1, 20}});
  player.on<equipment::RefineSoul>(
      [&player](const equipment::RefineSoul& request) { tellGrown(player, weaponSouls, refine(player, request)); });
}};

}  // namespace
