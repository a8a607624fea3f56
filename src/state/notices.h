// The operator's notices to all players, which they can read before they enter the game.
#pragma once
#include <string>
#include <vector>

#include "base/event.h"

struct NoticeRecord {
  std::string title, text;  // plain text, without markup
};
const std::vector<NoticeRecord>& getNotices();

void askForNotices();
inline Event<> noticesTold;  // there is at least one notice
