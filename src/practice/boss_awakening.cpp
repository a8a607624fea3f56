// Boss awakening in the practice world: two bosses are awake, and one of them has fallen.
#include "practice/player.h"
#include "proto/games.pb.h"

namespace {

constexpr int points = 390;
constexpr std::pair<int, int> conditions[] = {{2, 812}, {1, 6}, {3, 6}, {1, 300}, {0, 0}, {2, 41}, {1, 36}, {2, 5}};

const Feature awakening{[](Player& player) {
  player.on<games::QueryAwakening>([&player](const auto&) {
    games::Awakening state;
    state.set_totalpoint(points);
    auto& fallen = *state.add_bossstateinfos();
    fallen.set_nindex(1);
    fallen.set_dead(1);
    for (const auto& [tiers, value] : conditions) {
      auto& condition = *state.add_conditioninfos();
      condition.set_type(state.conditioninfos_size());
      condition.set_curindex(tiers);
      condition.set_val(value);
    }
    player.reply(state);
  });
}};

}  // namespace
