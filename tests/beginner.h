// Plays a new character of the practice world, who only owns what a beginner has.
#pragma once
#include "base/text.h"
#include "client.h"
#include "login_events.h"
#include "player.h"
#include "practice/belongings.h"
#include "state/session.h"

struct BeginnersClient : Client {
 protected:
  void begin(int job, int level = 1) {
    LOGIN_DATA.address = "practice";
    signIn(typedAccount("侠客"));
    DoLoginGame("侠客", 6);
    pass(0.5f);
    SendMsg_1_9(utf2asc("青衫客"), 0, 6, job);
    pass(0.3f);
    practiceAccounts()["侠客"].characters.begin()->second.newcomer = false;  // his first battle is over
    enterWorld();
    pass(1.5f);
    if (level > 1) alter(*player, [level](PracticeCharacter& character) { character.level = level; });
    pass(0.5f);
  }
};
