// What the entry panel knows of each kind.
#pragma once
#include <string>
#include <vector>

#include "screens/kit/reward_row.h"

struct EventKind {
  int kind;
  const char* title;        // its picture
  const char* caption;      // of the enter button
  bool (*enter)(int kind);  // false: the hero isn't let in, and the panel stays
  enum Buttons { plain, sweep, contest, wine } buttons = plain;
};
const EventKind& eventKind(int kind);

struct EventTexts {
  std::string rules, times;
  std::vector<Reward> rewards;
};
EventTexts eventTexts(int kind);
std::string nextTime(int kind);  // that it begins: "今日19:00"; nothing if that isn't known

void enterCrossServerContest();
