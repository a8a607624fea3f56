// The colours of texts, chosen to be legible on a dark background.
#pragma once
#include <array>
#include <string>
#include <string_view>

#include "engine/geometry.h"

namespace COLOR_RICH {
// Red, green, blue and alpha from 0 to 255, joined by hyphens: the form that markup() puts into
// its tag and rgbOf() reads.
inline constexpr std::string_view White = "255-255-255-255";
inline constexpr std::string_view Gray = "158-150-138-255";
inline constexpr std::string_view Red = "255-82-66-255";
inline constexpr std::string_view Orange = "255-150-50-255";
inline constexpr std::string_view BOrange = "255-176-84-255";
inline constexpr std::string_view Yellow = "248-238-104-255";
inline constexpr std::string_view PaleGold = "220-169-64-255";
inline constexpr std::string_view BGold = "255-214-120-255";
inline constexpr std::string_view Green = "22-210-53-255";
inline constexpr std::string_view Blue = "84-182-255-255";
inline constexpr std::string_view Purple = "214-120-255-255";
}  // namespace COLOR_RICH

// Adds digits to the current channel and moves on at each hyphen: "22-210-53-255" gives 22, 210,
// 53 and 255. The text may hold only digits and at most three hyphens, or the index leaves the
// array. Channels that it leaves out stay 0, alpha included, and values above 255 wrap.
constexpr Colour rgbOf(std::string_view richColour) {
  std::array<int, 4> channels{};
  std::size_t channel = 0;
  for (const char character : richColour) {
    if (character == '-') ++channel;
    else channels[channel] = channels[channel] * 10 + character - '0';
  }
  const auto [r, g, b, a] = channels;
  return {static_cast<std::uint8_t>(r), static_cast<std::uint8_t>(g), static_cast<std::uint8_t>(b), static_cast<std::uint8_t>(a)};
}

namespace COLOR_RGB {
// Derived from the texts above, so a colour has to be changed only there.
inline constexpr Colour White = rgbOf(COLOR_RICH::White);
inline constexpr Colour Gray = rgbOf(COLOR_RICH::Gray);
inline constexpr Colour Red = rgbOf(COLOR_RICH::Red);
inline constexpr Colour Orange = rgbOf(COLOR_RICH::Orange);
inline constexpr Colour Green = rgbOf(COLOR_RICH::Green);
inline constexpr Colour Blue = rgbOf(COLOR_RICH::Blue);
inline constexpr Colour Purple = rgbOf(COLOR_RICH::Purple);
}  // namespace COLOR_RGB

// Colours by an item's quality. Unknown qualities look like quality 0.
struct QualityColours {
  constexpr std::string_view operator[](int quality) const {
    using namespace COLOR_RICH;
    // The position is the quality: 0 is white, 5 is red, and both -1 and 6 fall back to white. The
    // range check uses the array's size, so a colour added at the end becomes quality 6 without
    // further changes.
    constexpr std::array colours{White, Green, Blue, Purple, Orange, Red};
    return colours[quality < 0 || quality >= static_cast<int>(colours.size()) ? 0 : quality];
  }
};
inline constexpr QualityColours COLOR_RICH_QUALITY;
struct QualityRgb {
  constexpr Colour operator[](int quality) const { return rgbOf(COLOR_RICH_QUALITY[quality]); }
};
inline constexpr QualityRgb COLOR_RICH_QUALITY_RGB;

// Gives a text a size and a colour:
//   write(1867, markup(26, COLOR_RICH::BGold, row["活动描述|des"]));
std::string markup(int size, std::string_view colour, int font, std::string_view text);
std::string markup(int size, std::string_view colour, std::string_view text);
std::string markup(int size, std::string_view colour, double number);

// For texts of several pieces:
//   constexpr Ink white{20, White}, green{20, Green};
//   write("turns left", white("抽奖次数：") + green(turns) + white("次"));
struct Ink {
  int size;
  // Only a view: the text has to outlive the Ink, as the constants in COLOR_RICH do.
  std::string_view colour;
  // Each piece gets a tag of its own, so joined pieces keep their colours in any order.
  std::string operator()(std::string_view text) const { return markup(size, colour, text); }
  std::string operator()(double number) const { return markup(size, colour, number); }
};
