// What players have done today, for everything that has a daily limit.
#pragma once
#include <algorithm>

#include "base/calendar.h"
#include "engine/change.h"
#include "practice/accounts.h"
#include "practice/player.h"

// Returns today's counts. They are saved with the character, and cleared by the first call on a new day. So call this each time,
// rather than keep the result: the player may play past midnight.
inline std::map<int, int>& ofToday(std::map<int, int>& done) {
  constexpr int date = -1;
  if (done[date] != today()) done = {{date, today()}};
  return done;
}
inline std::map<int, int>& doneToday(PracticeCharacter& character, const std::string& feature) {
  return ofToday(character.grown[feature + " today"]);
}

// Returns true for the first call of each day, when daily things are given.
inline bool isFirstCallToday(PracticeCharacter& character, const std::string& feature) {
  constexpr int given = -2;
  return !std::exchange(doneToday(character, feature)[given], 1);
}

// Chances of which each day brings some for free, while the player can pay for more. The free ones are used first. Those that are left
// end with their day, and what he has paid for stays.
struct Chances {
  int &left, &paid;  // both are saved; `paid` also counts those that he has used since the day began
  int perDay;

  void buy(int count) {
    left += count;
    paid += count;
  }
  void beginDay() {
    paid = std::clamp(paid, left - perDay, left);  // earlier versions haven't counted them
    left = paid + perDay;
  }
};

// The seconds that the player has spent in the world today.
inline int& secondsThere(PracticeCharacter& character) { return doneToday(character, "presence")[0]; }

// Calls `tell` now, and whenever a new day begins while the player is in the world.
template <class Tell>
void eachDay(Player& player, Tell tell) {
  tell();
  player.every(1, [tell, day = today()]() mutable {
    if (changeTo(day, today())) tell();
  });
}
