// Draws that end at the same time each day. Whoever has taken part since the draw before can win.
#pragma once
#include <cstdlib>
#include <string>

#include "base/random.h"
#include "base/record.h"
#include "base/server_clock.h"
#include "practice/game_server.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/today.h"

struct DailyDraw {
  const char* name;  // under which the hero's places are saved, by the days of the draws
  int endsAt;        // seconds after midnight
  int winners;

  int latest() const { return today() - (server.ofDay() < endsAt); }  // the day of the last draw that has ended

  // Lets the hero take part in the next draw.
  void join(PracticeCharacter& hero) const { hero.grown[name].try_emplace(latest() + 1); }
  bool isIn(PracticeCharacter& hero) const { return hero.grown[name].contains(latest() + 1); }

  // Returns the hero's place in a draw that has ended, or 0 if the hero hasn't taken part. All players have the same chance.
  int placeOf(PracticeCharacter& hero, int day) const {
    constexpr int players = 100;
    const auto joined = hero.grown[name].find(day);
    if (joined == hero.grown[name].end()) return 0;
    if (!joined->second) joined->second = randomNumber(1, players);
    return std::abs(joined->second);  // negative once the hero has been told
  }
  std::string winner(int day, int place) const {
    PracticeCharacter* const hero = presentCharacter();
    const std::size_t other = (std::size_t(day) * winners + place) * 389;  // someone else each time
    return hero && placeOf(*hero, day) == place ? hero->name : everybody()[other % everybody().size()]->name;
  }
  // Returns the records with which the statistics service names the winners.
  std::string winnersOf(int day) const {
    std::string list;
    for (int place = 1; place <= winners; ++place)
      list += (list.empty() ? "" : ",") + writeRecord({{"key", std::to_string(place)}, {"value", winner(day, place)}});
    return list;
  }

  // Calls the function with the day of each draw that the hero has won, once it has ended and the hero is in the world.
  template <class Function>
  void whenWon(Player& player, Function send) const {
    player.every(1, [draw = *this, &hero = player.character, send] {
      for (auto& [day, place] : hero.grown[draw.name]) {
        if (day > draw.latest() || place < 0) continue;
        place = -draw.placeOf(hero, day);
        if (-place <= draw.winners) send(day);
      }
    });
  }
};

// Players join it as they claim other activities (activities.cpp).
inline constexpr DailyDraw skyWealthDraw{"sky wealth draw", 23 * 60 * 60, 2};
