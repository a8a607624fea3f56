// Text functions for screens. All texts are UTF-8, except those of the game server, which uses a code page of its own.
#pragma once
#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/cell.h"

// The pieces between separators; none for an empty text. Indexes beyond the last piece read as empty.
//   for (const Cell reward : Split(row["奖励"], "|")) showItem(Split(reward, ":")[0], Split(reward, ":")[1]);
struct Pieces : std::vector<Cell> {
  Cell operator[](std::size_t index) const { return index < size() ? data()[index] : Cell(); }
};
Pieces Split(std::string_view text, std::string_view separator = {});
// Pieces point into the text that they were split from, so a temporary can't be split.
template <std::same_as<std::string> Temporary>
Pieces Split(Temporary&&, std::string_view = {}) = delete;

// A name of the data tables as players see it. What follows "_" is a note for the tables' authors.
inline std::string_view shownName(std::string_view name) { return name.substr(0, name.find('_')); }

std::string StringReplace(std::string_view text, std::string_view from, std::string_view to);

// Shortens a text to the width of `count` Chinese characters; a shortened text gets the ending.
std::string g_LimitStrLength(std::string_view text, int count, std::string_view ending = "...");
// How wide a text is shown: 1 for a half-width character, 2 for a Chinese one.
int displayWidth(std::string_view text);

// Convert from and to the game server's code page. Characters that it lacks become "?".
std::string asc2utf(std::string_view serverText);
std::string utf2asc(std::string_view text);
// A key that sorts names by their pinyin.
std::string Tools_Return_PINYIN(std::string_view name);

// Escapes a text that another player has written, so that its markup is shown instead of interpreted.
std::string plainText(std::string_view text);

// The body of a web request that sends a form: {{"account", name}, {"page", "1"}} gives "account=...&page=1".
std::string formEncode(std::string_view value);
std::string formBody(std::initializer_list<std::pair<std::string_view, std::string_view>> fields);

// Entry i, from 1 to 32, is bit i-1 of the mask.
std::array<int, 33> g_GetBin(std::uint32_t mask);

// The shortest form with up to 14 digits: 1.5, 20, 0.3
std::string numberText(double number);
// Amounts: 9999, 1.5万, 12.34万, 3.2亿. Rounded down, so that no player reads more than he owns.
std::string returnNumerStr(double number);
inline std::string FormatPayNum(double number) { return returnNumerStr(number); }
// 一 to 九十九
std::string g_numChangeCharacter(int number);

// A remaining time: 05:09, 12:05:09, 3天12:05:09
std::string formatTime(double seconds);
// A time of day, in seconds after midnight: formatTime(32700, "[hh]:[mm]") is 09:05. Without hours, the minutes go on beyond 59.
std::string formatTime(double seconds, std::string_view pattern);
// The time left of an activity: 3天5时9分, 5时9分0秒, 9秒; compact 3:5:9, 5:9:0, 9. "0" once it has ended.
std::string g_GetActivitFormatTime(double seconds, bool compact = false);
