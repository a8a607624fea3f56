// Rankings of all servers, as the statistics service of the practice world tells them.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "practice/accounts.h"

struct StatisticsEntry {
  std::string name;
  int amount = 0, seconds = 0;  // `seconds` is the time needed, if the service tells it
};

// The place of a player with this amount, from 1.
int placeAmong(const std::vector<StatisticsEntry>& others, int amount);

// How the service names the fields of an entry.
struct RankingFields {
  const char *place, *name, *amount, *seconds = nullptr;
  bool tellsOwnPlace = false;  // the hero's entry holds the hero's place as a negative number; false: always -1
};

// Returns the other players, the best first, and the hero's own entry at the end. A hero who has an amount is also listed among
// them.
std::string rankingWith(std::vector<StatisticsEntry> others, const RankingFields&,
                        const std::function<StatisticsEntry(PracticeCharacter&)>& own);
