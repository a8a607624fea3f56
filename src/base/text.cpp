/*
 * Takes text apart, measures, converts and escapes it, and turns numbers and times into what a
 * screen shows. The functions keep no state of their own between calls. Several build on one
 * another: replacing serves both the markup escape and the time patterns, one width rule serves
 * measuring and shortening, and large amounts go through the plain number form.
 */
#include "base/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/system.h"
#include "engine/utf8.h"

Pieces Split(std::string_view text, std::string_view separator) {
  Pieces pieces;
  if (text.empty()) return pieces;
  // An empty separator would be found at 0 forever, so it skips the loop and the whole text
  // becomes one piece. Empty pieces are kept: "a||b" split by "|" gives "a", "" and "b".
  for (std::size_t end; !separator.empty() && (end = text.find(separator)) != text.npos;) {
    pieces.push_back(Cell(text.substr(0, end)));
    text.remove_prefix(end + separator.size());
  }
  pieces.push_back(Cell(text));
  return pieces;
}

std::string StringReplace(std::string_view text, std::string_view from, std::string_view to) {
  std::string result;
  // The search goes on behind each match, so inserted text is not searched again, even if it
  // contains `from`. An empty `from` leaves the text as it is.
  for (std::size_t found; !from.empty() && (found = text.find(from)) != text.npos;) {
    result.append(text.substr(0, found)).append(to);
    text.remove_prefix(found + from.size());
  }
  return result.append(text);
}

static int widthOf(char32_t character) {
  const bool half = character < 0x1100 || (character >= 0xFF61 && character < 0xFFE0);
  return half ? 1 : 2;
}

std::string g_LimitStrLength(std::string_view text, int count, std::string_view ending) {
  // Counted in half widths: a count of 2 gives room for 4, so "abcde" becomes "abcd" plus the
  // ending. The ending itself isn't counted.
  int room = 2 * count;
  for (std::string_view rest = text; !rest.empty();) {
    // Taken before the character is read, so that the cut falls between characters and not inside
    // the bytes of one.
    const std::size_t before = text.size() - rest.size();
    room -= widthOf(takeCharacter(rest));
    if (room < 0) return std::string(text.substr(0, before)).append(ending);
  }
  return std::string(text);
}

int displayWidth(std::string_view text) {
  int width = 0;
  while (!text.empty()) width += widthOf(takeCharacter(text));
  return width;
}

std::string asc2utf(std::string_view serverText) { return gbkToUtf8(serverText); }
std::string utf2asc(std::string_view text) { return utf8ToGbk(text); }

// The code page holds the usual characters in the order of their pinyin.
std::string Tools_Return_PINYIN(std::string_view name) { return utf2asc(name); }

// Without these two characters no tag can begin or end, even if the text is cut or joined later.
std::string plainText(std::string_view text) { return StringReplace(StringReplace(text, "<", "＜"), ">", "＞"); }

std::string formEncode(std::string_view value) {
  std::string result;
  for (const unsigned char byte : value) {
    // Setting bit 32 turns capitals into small letters, so one range covers both.
    const bool letter = (byte | 32) >= 'a' && (byte | 32) <= 'z';
    if (letter || (byte >= '0' && byte <= '9') || (byte && std::string_view("-._*").find(byte) != std::string_view::npos)) {
      result += static_cast<char>(byte);
    } else if (byte == ' ') {
      result += '+';
    } else {
      // Escapes go byte by byte, so a character of three UTF-8 bytes becomes three escapes.
      result += '%';
      result += "0123456789ABCDEF"[byte >> 4];
      result += "0123456789ABCDEF"[byte & 15];
    }
  }
  return result;
}

std::string formBody(std::initializer_list<std::pair<std::string_view, std::string_view>> fields) {
  std::string body;
  for (const auto& [name, value] : fields) {
    if (!body.empty()) body += '&';
    // Only the value is escaped; the name must be fit for a form as it stands.
    body.append(name).append("=").append(formEncode(value));
  }
  return body;
}

std::array<int, 33> g_GetBin(std::uint32_t mask) {
  std::array<int, 33> bits{};
  for (int i = 1; i <= 32; ++i) bits[i] = mask >> (i - 1) & 1;
  return bits;
}

std::string numberText(double number) {
  char text[32];
  // Whole numbers keep all their digits instead of turning to an exponent. The limit keeps the
  // conversion to 64 bits in range; larger numbers, infinities and NaN take the general form.
  const bool whole = number == std::trunc(number) && std::abs(number) < 0x1p63;
  const auto end = whole ? std::to_chars(text, std::end(text), static_cast<std::int64_t>(number))
                         : std::to_chars(text, std::end(text), number, std::chars_format::general, 14);
  return {text, end.ptr};
}

std::string returnNumerStr(double number) {
  for (const auto& [unit, name] : {std::pair(1e8, "亿"), std::pair(1e4, "万")}) {
    // Cuts to hundredths of the unit: 123456 / 100 is cut to 1234, which gives 12.34.
    if (std::abs(number) >= unit) return numberText(std::trunc(number / (unit / 100)) / 100) + name;
  }
  return numberText(number);
}

std::string g_numChangeCharacter(int number) {
  if (number < 1 || number > 99) return std::to_string(number);
  // Each of these characters takes three bytes in UTF-8, so digit 2 starts at byte 3. Zero has no
  // character: 20 ends after the ten.
  const auto digit = [](int value) { return value ? std::string_view("一二三四五六七八九").substr(value * 3 - 3, 3) : ""; };
  std::string result;
  if (number >= 20) result += digit(number / 10);
  if (number >= 10) result += "十";
  return result.append(digit(number % 10));
}

std::string formatTime(double seconds) {
  // Rounded up, so that a countdown shows 1 until its last second is over.
  const auto left = static_cast<std::int64_t>(std::ceil(std::clamp(seconds, 0.0, 1e12)));
  constexpr int hour = 3600, day = 24 * hour;
  const std::string days = left < day ? "" : std::to_string(left / day) + "天";
  // The hours depend on the whole time, not on the day's remainder, so exactly one day still shows
  // 00:00:00 behind the day.
  return days + formatTime(static_cast<double>(left % day), left < hour ? "[mm]:[ss]" : "[hh]:[mm]:[ss]");
}

std::string formatTime(double seconds, std::string_view pattern) {
  const auto whole = static_cast<std::int64_t>(seconds);
  const auto two = [](std::int64_t value) { return std::to_string(value / 10) + std::to_string(value % 10); };
  // Without hours in the pattern, 4000 seconds give 66 minutes and 40 seconds; with them, 01, 06
  // and 40.
  const std::int64_t minutes = pattern.find("[hh]") == pattern.npos ? whole / 60 : whole / 60 % 60;
  std::string text = StringReplace(pattern, "[hh]", two(whole / 3600));
  text = StringReplace(text, "[mm]", two(minutes));
  return StringReplace(text, "[ss]", two(whole % 60));
}

std::string g_GetActivitFormatTime(double seconds, bool compact) {
  if (seconds < 0) return "0";
  constexpr std::pair<int, std::string_view> units[] = {{86400, "天"}, {3600, "时"}, {60, "分"}, {1, "秒"}};
  auto left = static_cast<std::int64_t>(std::min(seconds, 1e12));
  const auto* unit = units;
  while (unit->first > 1 && left < unit->first) ++unit;
  std::string text;
  // Shows at most three units from the largest one that fits, and fewer near the end of the table.
  // 90061 seconds give 1 day, 1 hour and 1 minute; the last second is dropped.
  for (const auto* end = unit + std::min<std::ptrdiff_t>(3, std::end(units) - unit); unit != end; ++unit) {
    if (compact && !text.empty()) text += ':';
    text += std::to_string(left / unit->first);
    if (!compact) text += unit->second;
    left %= unit->first;
  }
  return text;
}
