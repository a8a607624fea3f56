// A client in the practice world with functions for pages in hubs of activities. The test can also send messages as the server.
#pragma once
#include "client.h"
#include "engine/list.h"
#include "player.h"
#include "screens/kit/activity_hub.h"

class ActivityPages : public Client {
 protected:
  ActivityPages() { enterPracticeWorld(); }

  void open(int pageType, ActivityMenu menu = ActivityMenu::Operate2) {
    ASSERT_TRUE(g_OpenActivityPanel(menu, pageType));
    pass(0.3f);
  }
  template <class Message>
  void tell(const Message& message) {
    player->reply(message);
    pass(0.1f);
  }
  static Node& page(const char* name) { return *findScreen(name)->root(); }
  static NodeRef row(const char* name, int index, Tag list = "rows") { return page(name).find<List>(list)->at(index); }
  static std::string words(NodeRef node, Tag tag) { return node->find<Label>(tag)->text(); }
};
