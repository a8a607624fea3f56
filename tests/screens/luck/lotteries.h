// A client in the practice world with functions for lotteries.
#pragma once
#include "activity_pages.h"
#include "engine/http.h"
#include "world/roles.h"

class Lotteries : public ActivityPages {
 protected:
  // The pause lets the answers arrive and the page open before a test looks at it.
  void ask(ActivityMenu menu) {
    send_msg_28_17(menu);
    pass(0.4f);
  }
  void press(const char* screen, Tag tag) {
    page(screen).find(tag)->tap();
    pass(0.1f);
  }
  // Every later request to this path gets the same text, until another answer is set.
  static void say(const char* path, std::string text) {
    answerLocally(path, [text = std::move(text)](const HttpRequest&) { return text; });
  }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
};
