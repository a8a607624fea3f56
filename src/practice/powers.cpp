#include "state/powers.h"

#include <algorithm>

#include "practice/growing.h"
#include "proto/equipment.pb.h"

namespace {

constexpr int notEnough = 40006;

const Feature feature{[](Player& player) {
  for (const Power& power : powers()) startGrowing(player, power.growing, {{0, 2 + power.growing.rules.function % 5}});
  player.on<equipment::RaisePower>([&player](const equipment::RaisePower& request) {
    for (const Power& power : powers())
      if (power.growing.rules.function == request.function())
        tellGrown(player, power.growing, raise(player, power.growing, 0) ? 0 : notEnough);
  });
}};

}  // namespace
