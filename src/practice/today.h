// What players may do only so often a day.
#pragma once
#include "base/calendar.h"
#include "practice/accounts.h"
#include "practice/player.h"

// Kept when he leaves, forgotten when the operator's day ends. Ask anew each time: he may play past midnight.
inline std::map<int, int>& ofToday(std::map<int, int>& done) {
  constexpr int date = -1;
  if (done[date] != today()) done = {{date, today()}};
  return done;
}
inline std::map<int, int>& doneToday(PracticeCharacter& character, const std::string& feature) {
  return ofToday(character.grown[feature + " today"]);
}

// True once a day: what comes anew each day is given then.
inline bool isFirstToday(PracticeCharacter& character, const std::string& feature) {
  constexpr int given = -2;
  return !std::exchange(doneToday(character, feature)[given], 1);
}

// How many seconds he has been in the world.
inline int& secondsThere(PracticeCharacter& character) { return doneToday(character, "presence")[0]; }

// Tells what is known of today: when he enters the world, and when a new day begins while he is there.
template <class Tell>
void eachDay(Player& player, Tell tell) {
  tell();
  player.every(1, [tell, day = today()]() mutable {
    if (std::exchange(day, today()) != today()) tell();
  });
}
