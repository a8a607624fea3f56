// What the player has chosen outlives a broken line and a match on another server; it ends when he leaves the game.
//   Chosen<bool> giveAtOnce;  // also for askUnless()
#pragma once
#include "base/per_login.h"
#include "state/session.h"

template <class T>
class Chosen : public PerLogin<T> {
  void reset() override {}
  const Listening leaves = signInBegins.listen([this] { **this = T(); });
};
