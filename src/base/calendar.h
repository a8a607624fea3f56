// The operator's calendar: his days and hours hold for all players, whatever their devices say.
#pragma once
#include <cstdint>
#include <ctime>

#include "base/cell.h"

int today();  // days since 1970, where the operator is

// The date and hour where the operator is. A year that no calendar knows has no day of the month.
std::tm dateAt(std::int64_t secondsSince1970);

// The moment that a table writes as year-month-day-hour-minute: "2018-6-30-22-0".
std::int64_t momentIn(const Cell& date);
