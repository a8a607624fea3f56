/*
 * Raises the refining level of one equipment position per request, for stones and gold. Each
 * answer carries the levels of all refined positions with a refusal code, and the same message
 * goes out once at the start.
 */
#include "state/refine.h"

#include "practice/belongings.h"
#include "practice/deeds.h"
#include "practice/player.h"
#include "proto/equipment.pb.h"
#include "state/items.h"

namespace {

const Feature refine{[](Player& player) {
  const auto tell = [&player](Refusal refusal) {
    equipment::RefineLevels levels;
    levels.set_errorcode(static_cast<int>(refusal));
    for (const auto& [position, level] : player.character.refined) (*levels.mutable_levels())[position] = level;
    player.reply(levels);
  };
  tell(Refusal::none);
  player.on<equipment::Refine>([&player, tell](const equipment::Refine& request) {
    const int position = request.position();
    if (position < EQUIP_POS_SPERING || position > EQUIP_POS_FACE) return;
    // A reference to the kept level, so it is raised only after charge() has succeeded. From level
    // 3, the cost is that of level 4.
    int& level = player.character.refined[position];
    const Refining::Cost cost = Refining::costOf(position, level + 1);
    if (level >= Refining::getRefineMax(position)) return tell(Refusal::atTheTop);
    if (const Refusal refusal = charge(player, {{cost.stone, cost.stones}}, cost.gold); refusal != Refusal::none)
      return tell(refusal);
    ++level;
    doesDeed(player.character, "精炼");
    tell(Refusal::none);
  });
}};

}  // namespace
