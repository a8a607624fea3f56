// What outlives a broken line and a match on another server.
#pragma once
#include "state/session.h"

// A file-scope value that begins anew once the player has left the game.
template <class T>
class PerSignIn {
 public:
  T* operator->() { return &value; }
  T& operator*() { return value; }

 private:
  T value{};
  const Listening hasLeft = signInBegins.listen([this] { value = T(); });
};
