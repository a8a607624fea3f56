// For pages on which an NPC waits for the hero's answer. Automatic quests wait, too. The page closes when the hero dies or leaves
// the map.
#pragma once
#include "base/page.h"
#include "state/death.h"
#include "state/quests.h"
#include "world/world.h"

class NpcQuestion : public Page {
 protected:
  explicit NpcQuestion(std::string_view layout) : Page(layout) {
    *talksOfQuest = true;
    listen(heroDied, [this](const DeathRecord&, int) { close(); });
    listen(mapChanged, [this] { close(); });
  }
  void closed() override { *talksOfQuest = false; }
};
