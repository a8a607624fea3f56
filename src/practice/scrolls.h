// Experience scrolls, each of which doubles the experience for an hour. The time also passes while the player is away.
#pragma once
#include <algorithm>

#include "base/server_clock.h"
#include "practice/kept.h"
#include "practice/player.h"

constexpr int experienceScroll = 702022, secondsOfScroll = 3600;

// Returns when the scrolls that the hero has read end, in seconds since 1970. A veteran has just read one.
inline int& scrollsEnd(PracticeCharacter& character) {
  const int ofAVeteran = static_cast<int>(server.time()) + secondsOfScroll;
  return keptFrom(fromBefore(character, ofAVeteran), character.grown["experience scrolls"], 0);
}
inline void readScrolls(PracticeCharacter& character, int count) {
  int& end = scrollsEnd(character);
  end = std::max(end, static_cast<int>(server.time())) + count * secondsOfScroll;
}
