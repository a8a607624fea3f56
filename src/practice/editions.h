// Activities of the practice world take place on real days. Whoever first comes finds one that has begun before; after its last
// day it begins anew.
#pragma once
#include <string>
#include <utility>

#include "base/calendar.h"
#include "base/server_clock.h"
#include "practice/kept.h"
#include "practice/player.h"

struct Edition {
  int begins = 0, days = 1;  // as today()

  int present() const { return today() - begins + 1; }  // from 1
  std::int64_t beginsAt() const { return std::int64_t{begins} * 24 * 60 * 60 - eastOfGreenwich(); }
};

inline Edition editionOf(PracticeCharacter& character, int days = 7, int daysBefore = 2) {
  const int firstDay = keptFrom(today(), character.grown["activities"], 0);
  const int day = (today() - firstDay + daysBefore) % days;
  return {today() - (day < 0 ? day + days : day), days};  // his device's clock may have been ahead
}
// Kept until it ends.
inline std::map<int, int>& doneIn(const Edition& edition, std::map<int, int>& done) {
  constexpr int begun = -1;
  if (done[begun] != edition.begins) done = {{begun, edition.begins}};
  return done;
}

// Whether another edition has begun since this was last asked, which is done each day. What an event counts by itself begins anew then.
inline bool beginsAnew(PracticeCharacter& character, const std::string& event) {
  const int begins = editionOf(character).begins, before = std::exchange(character.grown[event + " edition"][0], begins);
  return before && before != begins;
}

inline Edition signInEdition(PracticeCharacter& character) { return editionOf(character, 30, 12); }
