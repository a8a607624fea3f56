/*
 * Raises the hero's blessings and thunder suit, one position at a time. A request looks up the row
 * of the next level, is refused if there is none, and pays the materials before the level goes up.
 * All levels of that kind are then sent, as they are when the player joins.
 */
#include "state/protection.h"

#include "practice/belongings.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "proto/dungeons.pb.h"

namespace {

const TableIndex blessSteps(mydb_shenyou_tbl, {"部位", "等级"}), thunderSteps(mydb_leitingtaozhuang_tbl, {"部位", "等级"});

template <class Levels>
void tell(Player& player, const std::map<int, int>& levels) {
  Levels told;
  told.mutable_levels()->insert(levels.begin(), levels.end());
  player.reply(told);
}

const Feature protection{[](Player& player) {
  PracticeCharacter& character = player.character;
  tell<dungeons::GodBlessLevels>(player, character.blessed);
  tell<dungeons::ThunderSuitLevels>(player, character.thundered);
  player.on<dungeons::GodBless>([&](const dungeons::GodBless& request) {
    // A position that was never raised starts at 0 here, so its first step is the row of level 1.
    int& level = character.blessed[request.position()];
    const TableRow step = blessSteps(request.position(), level + 1);
    const Stack price = request.withitem() ? Stack{step["消耗材料2"]} : Stack{step["消耗材料"], step["材料数量"]};
    if (!step) return Refusal::atTheTop;
    if (const Refusal refusal = charge(player, {price}); refusal != Refusal::none) return refusal;
    ++level;
    // The blessings are also kept among the growing levels, and both must stay equal.
    levelsOf(player, divineProtection) = character.blessed;
    tell<dungeons::GodBlessLevels>(player, character.blessed);
    return Refusal::none;
  });
  player.on<dungeons::stThunderSuitUpgrade>([&](const dungeons::stThunderSuitUpgrade& request) {
    int& level = character.thundered[request.pos()];
    const TableRow step = thunderSteps(request.pos(), level + 1);
    if (!step) return Refusal::atTheTop;
    if (const Refusal refusal = charge(player, {{step["消耗材料2"]}}); refusal != Refusal::none) return refusal;
    ++level;
    tell<dungeons::ThunderSuitLevels>(player, character.thundered);
    return Refusal::none;
  });
}};

}  // namespace
