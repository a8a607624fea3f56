/*
 * Checks the text helpers: splitting and shortening, decoding UTF-8, converting to and from the
 * server's code page, and writing forms, numbers and times. The tests share no state, and each
 * compares results with fixed texts or with a round trip. Several feed in broken bytes, which must
 * come out as a replacement or be dropped, without harm to the characters around them.
 */
#include "base/text.h"

#include <gmock/gmock.h>

#include "engine/utf8.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Text, SplitsIntoPieces) {
  EXPECT_THAT(Split("1001-5|1002", "|"), ElementsAre("1001-5", "1002"));
  EXPECT_THAT(Split("a||", "|"), ElementsAre("a", "", ""));
  EXPECT_THAT(Split("a, b", ", "), ElementsAre("a", "b"));
  EXPECT_THAT(Split("甲|乙"), ElementsAre("甲|乙"));
  // An empty text has no pieces, not one empty piece, whereas empty pieces behind a separator are
  // kept.
  EXPECT_THAT(Split("", "|"), IsEmpty());
  // Pieces count from 0, unlike table columns, and compare with numbers as cells do. An index past
  // the end gives an empty piece.
  EXPECT_EQ(Split("7-8", "-")[1], 8);
  EXPECT_EQ(Split("7-8", "-")[2], "");
}

TEST(Text, CutsBetweenCharactersOnly) {
  // The limit counts wide characters, and two narrow ones fill the place of one: the 12 letters of
  // "Dragon blade" just fit into 6, and a limit of 3 leaves 6 letters.
  EXPECT_EQ(g_LimitStrLength("青龙宝刀", 4), "青龙宝刀");
  EXPECT_EQ(g_LimitStrLength("青龙宝刀", 2), "青龙...");
  EXPECT_EQ(g_LimitStrLength("青龙\xE5\xAE", 2, ""), "青龙");
  EXPECT_EQ(g_LimitStrLength("Dragon blade", 6), "Dragon blade");
  EXPECT_EQ(g_LimitStrLength("Dragon blade", 3), "Dragon...");
  // Two wide characters make 4, "ab" 2, the wide comma 2 and the half-width kana 1.
  EXPECT_EQ(displayWidth("青龙ab，ｱ"), 9);
  // The inserted text must not be searched again, or the new dots would be replaced without end.
  EXPECT_EQ(StringReplace("a.b.c", ".", ".."), "a..b..c");
  EXPECT_EQ(StringReplace("abc", "", "x"), "abc");
}

TEST(Text, ReadsAnyBytesAsCharacters) {
  const struct {
    const char* bytes;
    std::u32string characters;
  } cases[] = {
      {"a\u00e9龙\U0001F409", U"a\u00e9龙\U0001F409"},
      {"\xE9\xBE", U"\uFFFD"},          // ends too early
      {"\xE9\xBEx", U"\uFFFDx"},        // the next character begins too early
      {"\x80\xFF", U"\uFFFD\uFFFD"},    // never a first byte
      {"\xC0\xAF", U"\uFFFD\uFFFD"},    // "/", encoded with too many bytes
      {"\xE0\x80\xAF", U"\uFFFD"},      // the same with one more byte
      {"\xED\xA0\x80", U"\uFFFD"},      // half of a surrogate pair
      {"\xF4\x90\x80\x80", U"\uFFFD"},  // beyond the last character
  };
  // Only the first case is written back, since replaced bytes can't be recovered.
  std::string written;
  for (const char32_t character : cases[0].characters) addCharacter(written, character);
  EXPECT_EQ(written, cases[0].bytes);
  for (const auto& [bytes, characters] : cases) {
    std::u32string read;
    // takeCharacter shortens the rest. It has to take at least one byte even from broken input, or
    // this loop would never end.
    for (std::string_view rest = bytes; !rest.empty();) read += takeCharacter(rest);
    EXPECT_EQ(read, characters) << bytes;
  }
}

TEST(Text, CrossesTheServersCodePage) {
  // The literal is split because "a" is a hexadecimal digit and would otherwise be read as part of
  // the escape before it.
  EXPECT_EQ(utf2asc("青龙a"),
            "\xC7\xE0\xC1\xFA"
            "a");
  EXPECT_EQ(asc2utf("\xC7\xE0\xC1\xFA"
                    "a"),
            "青龙a");
  // The emoji and the stray byte each become one question mark. In the other direction, so does a
  // first byte at the end that lacks its second.
  EXPECT_EQ(utf2asc("龙\U0001F409\xFF龙"), "\xC1\xFA??\xC1\xFA");
  EXPECT_EQ(asc2utf("\xFF\xC1\xFA\xC1"), "?龙?");
  std::string longText;
  for (int i = 0; i < 500; ++i) longText += "龙a";
  EXPECT_EQ(asc2utf(utf2asc(longText)), longText);
  // Only the order matters here: it follows the pronunciation, a before bo and li before wang.
  EXPECT_LT(Tools_Return_PINYIN("阿"), Tools_Return_PINYIN("波"));
  EXPECT_LT(Tools_Return_PINYIN("李"), Tools_Return_PINYIN("王"));
}

TEST(Text, OfOthersBringsNoMarkup) {
  const std::string evil = plainText("</F1,99,255-0-0-255,noneF/></S充值面板-点我-0S/>");
  EXPECT_EQ(evil.find('<'), std::string::npos);
  EXPECT_EQ(evil.find('>'), std::string::npos);
  // Equal widths show that harmless text keeps its size on the screen, even if characters are
  // exchanged for similar ones.
  EXPECT_EQ(displayWidth(plainText("5-3=2\n好")), displayWidth("5-3=2\n好"));
}

TEST(Text, GoesIntoWebForms) {
  EXPECT_EQ(formBody({{"account", "a b&c=龙~"}, {"page", "1"}}), "account=a+b%26c%3D%E9%BE%99%7E&page=1");
  // The length is given because the text starts with a zero byte, where a view made from the bare
  // pointer would end.
  EXPECT_EQ(formEncode(std::string_view("\0-._*", 5)), "%00-._*");
}

TEST(Text, WritesNumbers) {
  // Large amounts are cut, not rounded: 99999999 stays below 10000万. formatTime rounds 8.995 up to
  // 9 seconds, but g_GetActivitFormatTime cuts 59.9 to 59. Without [hh] in the pattern, hours go
  // into the minutes, so 4500 seconds give 75:00. From one day on, the seconds are left out: 86700
  // is one day and 5 minutes.
  const struct {
    std::string text;
    const char* expected;
  } cases[] = {
      {numberText(1.5), "1.5"},
      {numberText(25), "25"},
      {numberText(0.1 + 0.2), "0.3"},
      {numberText(2.0 / 3), "0.66666666666667"},
      {numberText(-123456789012345678), "-123456789012345680"},
      {returnNumerStr(9999), "9999"},
      {returnNumerStr(11500), "1.15万"},
      {returnNumerStr(99999999), "9999.99万"},
      {returnNumerStr(200000000), "2亿"},
      {FormatPayNum(-12345), "-1.23万"},
      {g_numChangeCharacter(1), "一"},
      {g_numChangeCharacter(10), "十"},
      {g_numChangeCharacter(17), "十七"},
      {g_numChangeCharacter(42), "四十二"},
      {formatTime(309), "05:09"},
      {formatTime(8.995), "00:09"},
      {formatTime(43509), "12:05:09"},
      {formatTime(3 * 86400 + 43509), "3天12:05:09"},
      {formatTime(-4), "00:00"},
      {formatTime(32700, "[hh]:[mm]"), "09:05"},
      {formatTime(4500, "[mm]:[ss]"), "75:00"},
      {g_GetActivitFormatTime(-0.5), "0"},
      {g_GetActivitFormatTime(0), "0秒"},
      {g_GetActivitFormatTime(59.9), "59秒"},
      {g_GetActivitFormatTime(60), "1分0秒"},
      {g_GetActivitFormatTime(86399), "23时59分59秒"},
      {g_GetActivitFormatTime(86700), "1天0时5分"},
      {g_GetActivitFormatTime(-1, true), "0"},
      {g_GetActivitFormatTime(0, true), "0"},
      {g_GetActivitFormatTime(45, true), "45"},
      {g_GetActivitFormatTime(3605, true), "1:0:5"},
      {g_GetActivitFormatTime(90061, true), "1:1:1"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST(Text, UnpacksMasks) {
  // Indexes start at 1 with the lowest bit, so 0x80000005 sets 1, 3 and 32.
  const auto bits = g_GetBin(0x80000005);
  EXPECT_EQ(bits[1], 1);
  EXPECT_EQ(bits[2], 0);
  EXPECT_EQ(bits[3], 1);
  EXPECT_EQ(bits[32], 1);
}

}  // namespace
