// What screens do with texts. All of them are UTF-8; only the game server has a code page of its own.
#pragma once
#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/cell.h"

// The pieces between separators; none for an empty text. A piece that isn't there is empty.
//   for (const Cell reward : Split(row["奖励"], "|")) showItem(Split(reward, ":")[0], Split(reward, ":")[1]);
struct Pieces : std::vector<Cell> {
  Cell operator[](std::size_t index) const { return index < size() ? data()[index] : Cell(); }
};
Pieces Split(std::string_view text, std::string_view separator = {});
// The pieces stay in the text they come from, so that must be kept in a variable.
template <std::same_as<std::string> Temporary>
Pieces Split(Temporary&&, std::string_view = {}) = delete;

// A name of the data tables as players see it: what stands behind "_" is for those who write the tables.
inline std::string_view shownName(std::string_view name) { return name.substr(0, name.find('_')); }

std::string StringReplace(std::string_view text, std::string_view from, std::string_view to);

// As much as has room where `count` Chinese characters have, and the ending where there was more.
std::string g_LimitStrLength(std::string_view text, int count, std::string_view ending = "...");
// How wide a text is shown: 1 for a half-width character, 2 for a Chinese one.
int displayWidth(std::string_view text);

// From the game server's code page and into it. What can't be said there becomes "?".
std::string asc2utf(std::string_view serverText);
std::string utf2asc(std::string_view text);
// Names in the order of these are sorted by their pinyin.
std::string Tools_Return_PINYIN(std::string_view name);

// Another player's text for use in markup: it reads the same, and brings no markup of its own.
std::string plainText(std::string_view text);

// A form as the body of a web request: {{"account", name}, {"page", "1"}} gives "account=...&page=1".
std::string formEncode(std::string_view value);
std::string formBody(std::initializer_list<std::pair<std::string_view, std::string_view>> fields);

// Entry i, from 1 to 32, is bit i-1 of the mask.
std::array<int, 33> g_GetBin(std::uint32_t mask);

// The shortest text with up to 14 digits: 1.5, 20, 0.3
std::string numberText(double number);
// Amounts: 9999, 1.5万, 12.34万, 3.2亿. Rounded down, so that nobody seems to have more than he has.
std::string returnNumerStr(double number);
inline std::string FormatPayNum(double number) { return returnNumerStr(number); }
// 一 to 九十九
std::string g_numChangeCharacter(int number);

// A remaining time: 05:09, 12:05:09, 3天12:05:09
std::string formatTime(double seconds);
// A time of day, in seconds after midnight: formatTime(32700, "[hh]:[mm]") is 09:05.
std::string formatTime(double seconds, std::string_view pattern);
// What is left of an activity: 3天5时9分, 5时9分0秒, 9秒; compact 3:5:9, 5:9:0, 9. "0" once it is over.
std::string g_GetActivitFormatTime(double seconds, bool compact = false);
