// Experience scrolls, each of which doubles the experience for an hour. The time also passes while the player is away.
#pragma once
#include <algorithm>

#include "base/server_clock.h"
#include "practice/kept.h"
#include "practice/player.h"

constexpr int experienceScroll = 702022, secondsOfScroll = 3600;

// Returns when the scrolls that the hero has read end, in seconds since 1970. A veteran has just read one.
inline std::uint32_t& scrollsEnd(PracticeCharacter& character) {
  const int ofAVeteran = static_cast<int>(server.time() + secondsOfScroll);
  return asMoment(keptFrom(fromBefore(character, ofAVeteran), character.grown["experience scrolls"], 0));
}
inline void readScrolls(PracticeCharacter& character, int count) {
  std::uint32_t& end = scrollsEnd(character);
  end = std::max(end, static_cast<std::uint32_t>(server.time())) + count * secondsOfScroll;
}
