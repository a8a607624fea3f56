// For what a feature tells of others' doing, like an achievement for levels that the player has reached elsewhere.
#pragma once
#include <memory>
#include <utility>

#include "base/served.h"
#include "practice/player.h"

// Has it told with the request that has changed it, and what fights and time change within a second.
template <class Tell>
void watch(Player& player, Tell tellChanges) {
  const auto shared = std::make_shared<Tell>(std::move(tellChanges));
  const auto tell = [shared] { (*shared)(); };
  player.every(1, tell);
  player.listen(requestServed, tell);
}
// Has it told whenever this has become another.
template <class Value, class Tell>
void tellWhenever(Player& player, Value valueOf, Tell tell) {
  watch(player, [valueOf, tell, known = valueOf()]() mutable {
    const auto now = valueOf();
    if (std::exchange(known, now) != now) tell();
  });
}
