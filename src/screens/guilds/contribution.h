#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Returns a text about the points of contribution that the hero gains by giving or pays for taking. For leaders it says that
// there are none.
std::string contributionText(bool giving, std::string_view caption, std::int64_t points);
