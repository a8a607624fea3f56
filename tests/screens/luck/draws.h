// A client in the practice world that opens a draw with a screen of its own.
#pragma once
#include "client.h"
#include "player.h"
#include "state/activities.h"
#include "world/roles.h"

struct Draws : Client {
  explicit Draws(ActivityMenu menu) : menu(menu) {
    enterPracticeWorld();
    open();
  }
  void open() { open(menu); }
  void open(ActivityMenu other) {
    send_msg_28_17(other);
    pass(0.3f);
  }
  void until(const std::function<bool()>& condition) { ASSERT_TRUE(soon(20, condition)); }
  template <class Message>
  void tell(const Message& message) {
    player->reply(message);
    pass(0.1f);
  }
  static bool able(NodeRef button) { return button && button->onScreen() && button->touchable(); }

  static std::int64_t ingots() { return PlayerPool.getHero()->dwZhuGold; }

  const ActivityMenu menu;
};
