// The rows of the quest tracker and their texts.
#pragma once
#include <string>
#include <vector>

#include "base/colours.h"
#include "base/list.h"
#include "engine/node.h"

struct TrackerRow {
  int id = 0;        // of a quest, or one of the negative ids in state/quests.h
  std::string text;  // markup
};

// Returns the rows in their order: main quests, the ring quest, the daily tasks, branch quests, VIP experience. Only the list has
// room for the ways to the next level.
std::vector<TrackerRow> trackerRows(bool inList);

// Shows the rows of the dragon ridge: the energy that opens the altar, and the ridge's ring quest.
void showRidgeRows(ListView);

inline std::string say(std::string_view colour, std::string_view words) { return markup(20, colour, words); }
inline std::string count(int done, int of) { return "(" + std::to_string(done) + "/" + std::to_string(of) + ")"; }
