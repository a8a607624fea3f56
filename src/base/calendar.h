// The calendar of the operator's time zone, which holds for all players.
#pragma once
#include <array>
#include <cstdint>
#include <ctime>
#include <string_view>

#include "base/cell.h"

int today();  // days since 1970

// The date and hour of a moment. If it is out of range, tm_mday is 0.
std::tm dateAt(std::int64_t secondsSince1970);

// Reads year, month, day, hour and minute from a table: "2018-6-30-22-0", or "2018/6/30 22:00", which spreadsheets make of it.
std::array<int, 5> dateIn(std::string_view text);
std::int64_t momentIn(const Cell& date);  // seconds since 1970
