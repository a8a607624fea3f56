// An NPC waits for what the hero answers to this page, and the quests wait with him. Who leaves him, or dies, has left it open.
#pragma once
#include "base/page.h"
#include "base/world.h"
#include "state/death.h"
#include "state/quests.h"

class NpcQuestion : public Page {
 protected:
  explicit NpcQuestion(std::string_view layout) : Page(layout) {
    *talksOfQuest = true;
    listen(heroDied, [this](const DeathRecord&, int) { close(); });
    listen(mapChanged, [this] { close(); });
  }
  void closed() override { *talksOfQuest = false; }
};
