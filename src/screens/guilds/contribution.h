#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// What giving or taking means for the hero's own contribution. Those who lead the guild neither gain nor pay.
std::string contributionText(bool giving, std::string_view caption, std::int64_t points);
