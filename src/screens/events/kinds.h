// The kinds of events, as the entry panel shows them.
#pragma once
#include <string>
#include <vector>

#include "screens/kit/reward_row.h"

struct EventKind {
  int kind;
  const char* title;        // a picture
  const char* caption;      // on the button to enter
  bool (*enter)(int kind);  // false: the panel stays open, as the hero can't enter
  enum Buttons { plain, sweep, contest, wine } buttons = plain;
};
const EventKind& eventKind(int kind);

struct EventTexts {
  std::string rules, times;
  std::vector<Reward> rewards;
};
EventTexts eventTexts(int kind);
std::string nextTime(int kind);  // when the event begins next, such as "今日19:00"; "" if that isn't known

void enterCrossServerContest();
