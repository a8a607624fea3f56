// When events take place (state/timed_events.h), and what they promise.
#pragma once
#include <vector>

#include "base/classes.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "practice/accounts.h"
#include "practice/reward_lists.h"
#include "state/timed_events.h"

// In seconds since 1970.
struct Round {
  std::int64_t starts = 0, ends = 0;
  bool isOn() const { return starts <= server.time() && server.time() <= ends; }
};

inline Round roundIn(const std::optional<Opening>& opening) {
  const std::int64_t midnight = server.time() - static_cast<int>(server.ofDay());
  return opening ? Round{midnight + opening->start, midnight + opening->end} : Round();
}
// Returns the round that is on, or else the next one.
inline Round roundOf(int event, SiegeTime siege = {}) {
  const std::optional<Opening> present = presentOpening(event, siege);
  return roundIn(present ? present : nextOpening(event, siege));
}

// Returns whether the hero can enter an event now. `early`: the seconds before its start in which players can gather there.
inline bool letsIn(const Round& round, int early = 0) {
  return round.isOn() || (round.starts > server.time() && round.starts - server.time() <= early);
}
inline bool letsIn(int event, int early = 0) { return letsIn(roundOf(event), early); }

inline bool isOldEnough(const PracticeCharacter& hero, int event) {
  return hero.level >= mydb_huodong_tbl[event]["等级需求|needlv"];
}

// The end of the martial contest for which the hero is registered, in seconds since 1970; 0: not registered.
inline std::uint32_t& signedUpUntil(PracticeCharacter& character) { return asMoment(character.grown["martial contest"][0]); }

// Returns one of each thing that the event's page shows.
inline std::vector<Stack> announcedPrizes(int event, int job) {
  return stacksOf(mydb_huodong_tbl[event][columnOfClass("战士奖励预览", job)]);
}
