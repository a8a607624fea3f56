// The operator's calendar: his days and hours hold for all players, whatever their devices say.
#pragma once
#include <array>
#include <cstdint>
#include <ctime>
#include <string_view>

#include "base/cell.h"

int today();  // days since 1970, where the operator is

// The date and hour where the operator is. A year that no calendar knows has no day of the month.
std::tm dateAt(std::int64_t secondsSince1970);

// Year, month, day, hour and minute, as a table writes them: "2018-6-30-22-0". Spreadsheets make "2018/6/30 22:00" of it.
std::array<int, 5> dateIn(std::string_view text);
std::int64_t momentIn(const Cell& date);  // seconds since 1970
