// Writes dates and times of day in the operator's time zone.
#pragma once
#include <cstdint>
#include <string>

// `pattern` is that of strftime.
std::string dateText(std::int64_t secondsSince1970, const char* pattern = "%Y年%m月%d日");
