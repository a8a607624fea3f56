// Counts what heroes do each day, under the words that the texts of activities use for it: an activity "通关经验副本10次" counts the
// deed 经验副本.
#pragma once
#include "practice/recharges.h"

inline constexpr std::string_view deedKept = "deed ";  // the prefix of a deed's key in PracticeCharacter::grown

inline void doesDeed(PracticeCharacter& character, std::string_view deed, int times = 1) {
  constexpr int remembered = 31;  // days, longer than any activity
  std::map<int, int>& days = character.grown[std::string(deedKept).append(deed)];
  days.erase(days.begin(), days.lower_bound(today() - remembered));
  days[today()] += times;
}
inline int deedsSince(int day, const PracticeCharacter& character, std::string_view words) {
  int times = 0;
  for (auto each = character.grown.lower_bound(std::string(deedKept));
       each != character.grown.end() && each->first.starts_with(deedKept); ++each)
    if (words.find(std::string_view(each->first).substr(deedKept.size())) != words.npos) times += sumSince(day, each->second);
  return times;
}
