// What the quest tracker lists, and in which words.
#pragma once
#include <string>
#include <vector>

#include "base/colours.h"
#include "base/list.h"
#include "engine/node.h"

struct TrackerRow {
  int id = 0;        // of a quest, or one of the others that state/quests.h names
  std::string text;  // markup
};

// Main quests, the ring, the day's tasks, branch quests, VIP experience. Only a list has the room to tell the
// ways to the next level.
std::vector<TrackerRow> trackerRows(bool inList);

// On the dragon ridge: how near the altar is to opening, and the ring there.
void showRidgeRows(ListView);

inline std::string say(std::string_view colour, std::string_view words) { return markup(20, colour, words); }
inline std::string count(int done, int of) {
  return "(" + std::to_string(done) + "/" + std::to_string(of) + ")";
}
