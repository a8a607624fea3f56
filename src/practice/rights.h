// Rights that a player can use a limited number of times each day.
#pragma once
#include "practice/player.h"
#include "state/daily_times.h"

// Tells the client how often a right has been used today, and its limit.
inline void tellRight(Player& player, VIP_RIGHT right, int done, int limit) {
  logic::DailyTimes times;
  logic::DailyTimes::Times& told = *times.add_rights();
  told.set_id(static_cast<int>(right));
  told.set_done(done);
  told.set_limit(limit);
  player.reply(times);
}
