// The practice world's hero, about to enter a dungeon.
#pragma once
#include "client.h"

class Adventure : public Client {
 protected:
  Adventure() { enterPracticeWorld(); }

  // Whether it comes true within so many seconds.
  template <class Condition>
  bool soon(float seconds, Condition condition) {
    for (float passed = 0; passed < seconds && !condition(); passed += 0.25f) pass(0.25f);
    return condition();
  }
};
