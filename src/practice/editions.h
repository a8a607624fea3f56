// When activities of the practice world take place. A new character finds them already under way. After the last day of an
// activity, its next edition begins.
#pragma once
#include <chrono>
#include <string>
#include <utility>

#include "base/calendar.h"
#include "base/server_clock.h"
#include "practice/kept.h"
#include "practice/player.h"

struct Edition {
  int begins = 0, days = 1;  // `begins` counts days as today() does

  int present() const { return today() - begins + 1; }                               // the present day of the edition, from 1
  int numberOf(int day) const { return ((day - begins) % days + days) % days + 1; }  // also of a day in an earlier edition
  std::int64_t beginsAt() const { return std::int64_t{begins} * 24 * 60 * 60 - eastOfGreenwich(); }
};

inline Edition editionOf(PracticeCharacter& character, int days = 7, int daysBefore = 2) {
  const int firstDay = keptFrom(today(), character.grown["activities"], 0);
  const int day = (today() - firstDay + daysBefore) % days;
  return {today() - (day < 0 ? day + days : day), days};  // `day` is negative if the device's clock was ahead at first
}

// Returns what has been done in this edition. The first call in a new edition clears it, and passes what was done in an earlier one to
// `settle`.
template <class Settle>
std::map<int, int>& doneIn(const Edition& edition, std::map<int, int>& done, Settle settle) {
  constexpr int begun = -1;
  if (done[begun] != edition.begins) settle(std::exchange(done, {{begun, edition.begins}}));
  return done;
}
inline std::map<int, int>& doneIn(const Edition& edition, std::map<int, int>& done) {
  return doneIn(edition, done, [](const auto&) {});
}

// Returns whether a new edition has begun since the last call. Features ask this every day, and then clear their counts.
inline bool newEditionSinceLastCall(PracticeCharacter& character, const std::string& event, const Edition& present) {
  const int before = std::exchange(character.grown[event + " edition"][0], present.begins);
  return before && before != present.begins;
}
inline bool newEditionSinceLastCall(PracticeCharacter& character, const std::string& event) {
  return newEditionSinceLastCall(character, event, editionOf(character));
}

inline Edition thisMonth() {
  const std::chrono::year_month_day date{std::chrono::sys_days{std::chrono::days{today()}}};
  const auto number = [](std::chrono::day day) { return static_cast<int>(static_cast<unsigned>(day)); };
  return {today() - number(date.day()) + 1, number((date.year() / date.month() / std::chrono::last).day())};
}
inline Edition signInEdition(PracticeCharacter& character) { return editionOf(character, 30, 12); }
