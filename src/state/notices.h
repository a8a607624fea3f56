// What the operator has to say to all players, read before they enter the game.
#pragma once
#include <string>
#include <vector>

#include "base/event.h"

struct NoticeRecord {
  std::string title, text;  // as players see them, without markup
};
const std::vector<NoticeRecord>& getNotices();

void askForNotices();
inline Event<> noticesTold;  // there are some
