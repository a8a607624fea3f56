// Rankings of all servers, as the statistics service of the practice world tells them.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "practice/accounts.h"

struct StatisticsEntry {
  std::string name;
  int amount = 0, seconds = 0;  // that it took, where the service tells it
};

// What the service calls a player's place, his name, his amount and his seconds.
struct RankingFields {
  const char *place, *name, *amount, *seconds = nullptr;
  bool tellsOwnPlace = false;  // in the hero's own entry, below 0; else that one says -1
};

// The others, the best first, and the hero's own entry behind them. He also stands among them if he is better than the last one.
std::string rankingWith(std::vector<StatisticsEntry> others, const RankingFields&, const std::function<StatisticsEntry(PracticeCharacter&)>& own);
