// What the quest tracker lists, and in which words.
#pragma once
#include <string>
#include <vector>

#include "engine/node.h"

struct TrackerRow {
  int id = 0;        // of a quest, or one of the others that state/quests.h names
  std::string text;  // markup
};

// Main quests, the ring, the day's tasks, branch quests, VIP experience. Only a list has the room to tell the ways
// to the next level.
std::vector<TrackerRow> trackerRows(bool inList);

// On the dragon ridge: how near the altar is to opening, and the ring there.
std::vector<Held<Node>> ridgeRows();
