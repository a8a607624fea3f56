// Dates and times of day, by the operator's calendar.
#pragma once
#include <cstdint>
#include <string>

// The pattern is that of strftime.
std::string dateText(std::int64_t secondsSince1970, const char* pattern = "%Y年%m月%d日");
