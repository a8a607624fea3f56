/*
 * Merges the present hero into a ranking of other players and writes it as one bracketed list of
 * records, with his own entry repeated at the end. The hero's figures come from a callback, so the
 * same code serves rankings with different amounts and field names.
 */
#include "practice/statistics.h"

#include <algorithm>

#include "base/record.h"
#include "practice/game_server.h"

int placeAmong(const std::vector<StatisticsEntry>& others, int amount) {
  // The list must be sorted by falling amount. Equal amounts stay ahead: a hero with 50 among 90,
  // 50, 50 and 20 gets place 4.
  const auto behind = std::ranges::upper_bound(others, amount, std::greater(), &StatisticsEntry::amount);
  return static_cast<int>(behind - others.begin()) + 1;
}

std::string rankingWith(std::vector<StatisticsEntry> players, const RankingFields& fields,
                        const std::function<StatisticsEntry(PracticeCharacter&)>& own) {
  StatisticsEntry hero;
  if (PracticeCharacter* const character = presentCharacter()) {
    hero = own(*character);
    hero.name = character->name;
  }
  const int place = placeAmong(players, hero.amount);
  if (hero.amount > 0) players.insert(players.begin() + place - 1, hero);
  std::string list;
  const auto add = [&](std::ptrdiff_t number, const StatisticsEntry& player) {
    const std::string at = std::to_string(number), amount = std::to_string(player.amount),
                      seconds = std::to_string(player.seconds);
    list +=
        (list.empty() ? "" : ",") +
        (fields.seconds
             ? writeRecord({{fields.place, at}, {fields.name, player.name}, {fields.amount, amount}, {fields.seconds, seconds}})
             : writeRecord({{fields.place, at}, {fields.name, player.name}, {fields.amount, amount}}));
  };
  for (const StatisticsEntry& player : players) add(&player - players.data() + 1, player);
  // A hero without an amount, or no hero at all, gets 0 here.
  add(!fields.tellsOwnPlace ? -1 : hero.amount ? -place : 0, hero);
  return "[" + list + "]";
}
