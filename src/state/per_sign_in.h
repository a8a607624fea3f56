// Values that are kept until the player signs out.
#pragma once
#include "base/per_login.h"
#include "state/session.h"

// A value at file scope that is reset when the player signs out. Unlike a PerLogin, it survives a lost connection and a match on
// another server. askUnless() (screens/dialogs.h) takes one, too.
template <class T>
class PerSignIn : public PerLogin<T> {
  void reset() override {}
  const Listening hasLeft = signInBegins.listen([this] { **this = T(); });
};
