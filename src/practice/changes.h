// For features that tell the client of changes made by other features, like achievements for the hero's level.
#pragma once
#include <memory>
#include <utility>

#include "base/event.h"
#include "engine/change.h"
#include "practice/player.h"

// Raised after each request of the client, once the hero's strength is up to date.
inline Event<> requestCounted;

// Calls `tellChanges` after each request of the client, and once a second for what fights and time change. It must find out
// itself whether anything is new.
template <class Tell>
void watch(Player& player, Tell tellChanges) {
  const auto shared = std::make_shared<Tell>(std::move(tellChanges));
  const auto tell = [shared] { (*shared)(); };
  player.every(1, tell);
  player.listen(requestCounted, tell);
}
// Calls `tell` whenever `valueOf` returns another value than before.
template <class Value, class Tell>
void tellWhenever(Player& player, Value valueOf, Tell tell) {
  watch(player, [valueOf, tell, known = valueOf()]() mutable {
    const auto now = valueOf();
    if (changeTo(known, now)) tell();
  });
}
