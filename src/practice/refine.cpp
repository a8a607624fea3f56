#include "state/refine.h"

#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/equipment.pb.h"
#include "state/items.h"

namespace {

constexpr int notEnough = 40006;

const Feature refine{[](Player& player) {
  const auto tell = [&player](int code) {
    equipment::RefineLevels levels;
    levels.set_errorcode(code);
    for (const auto& [position, level] : player.character.refined) (*levels.mutable_levels())[position] = level;
    player.reply(levels);
  };
  tell(0);
  player.on<equipment::Refine>([&player, tell](const equipment::Refine& request) {
    const int position = request.position();
    if (position < EQUIP_POS_SPERING || position > EQUIP_POS_FACE) return;
    int& level = player.character.refined[position];
    const Refining::Cost cost = Refining::costOf(position, level + 1);
    if (level >= Refining::getRefineMax(position) || !spend(player, {{cost.stone, cost.stones}}, cost.gold))
      return tell(notEnough);
    ++level;
    tell(0);
  });
}};

}  // namespace
