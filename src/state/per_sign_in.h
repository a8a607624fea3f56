// What outlives a broken line and a match on another server.
#pragma once
#include "base/per_login.h"
#include "state/session.h"

// A file-scope value that begins anew once the player has left the game; askUnless() (screens/dialogs.h) takes one, too.
template <class T>
class PerSignIn : public PerLogin<T> {
  void reset() override {}
  const Listening hasLeft = signInBegins.listen([this] { **this = T(); });
};
