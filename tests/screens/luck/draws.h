// A player at a draw that has a screen of its own.
#pragma once
#include "base/roles.h"
#include "client.h"
#include "practice/player.h"
#include "state/activities.h"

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
  void until(const std::function<bool()>& condition) {
    for (int tenths = 0; tenths < 200 && !condition(); ++tenths) pass(0.1f);
    ASSERT_TRUE(condition());
  }
  template <class Message>
  void tell(const Message& message) {
    practice->reply(message);
    pass(0.1f);
  }
  static bool able(NodeRef button) { return button && button->onScreen() && button->touchable(); }

  static std::int64_t ingots() { return PlayerPool.getHero()->dwZhuGold; }

  const ActivityMenu menu;
  static inline Player* practice = nullptr;
  static inline const Feature feature{[](Player& player) { practice = &player; }};
};
