// A client in the practice world, in which the test can also send messages as the server.
#pragma once
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "state/items.h"
#include "world/roles.h"

class InTheGame : public Client {
 protected:
  InTheGame() { enterPracticeWorld(); }

  static bool floats(std::string_view words) {
    const bool found = reads(words, G_MsgLayer());
    G_MsgLayer().removeChildren();
    return found;
  }
  void changeHero(auto change) {
    logic::HeroRecord changed;
    change(changed);
    player->reply(changed);
    pass(0.1f);
  }
  template <class Reply>
  void reply(const Reply& reply) {
    player->reply(reply);
    pass(0.1f);
  }
};
