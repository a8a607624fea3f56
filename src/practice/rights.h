// What a player may do so many times a day.
#pragma once
#include "practice/player.h"
#include "state/daily_times.h"

// How often he has used a right today, of how many times.
inline void tellRight(Player& player, VIP_RIGHT right, int done, int limit) {
  logic::DailyTimes times;
  logic::DailyTimes::Times& told = *times.add_rights();
  told.set_id(static_cast<int>(right));
  told.set_done(done);
  told.set_limit(limit);
  player.reply(times);
}
