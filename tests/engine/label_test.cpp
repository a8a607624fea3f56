/*
 * Checks how a Label reads markup, breaks lines, shrinks to its box and passes on taps on links.
 * Sizes are mostly compared with those of another label, so that few numbers depend on the font.
 * The labels are added to the stage, where the link test touches them by screen position.
 * textSize() tells the room that the text asks for, while the test of crowded labels measures what
 * is really drawn.
 */
#include "engine/label.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/font.h"
#include "engine/painter.h"
#include "engine/stage.h"
#include "own_files.h"
#include "plain_picture.h"

namespace {

Label& addLabel(std::string_view markup, Size box = {}) {
  Label& label = stage().addNew<Label>();
  label.setPosition(100, 700);
  label.setSize(box);
  label.write(markup);
  return label;
}

void tapAt(Vec2 point) {
  touchBegan(point);
  touchEnded(point);
}

TEST(Label, HasLettersForWhatPlayersType) {
  // Index 0 is the glyph that a font shows for characters it lacks.
  for (const char32_t character : {U'龙', U'A', U'。', U'😀', U'🐉', U'❤'})
    EXPECT_NE(Font::of(Font::title, 22).glyph(character).index, 0u) << std::uint32_t(character);
}

TEST(Label, ReadsMarkupAndShowsBrokenTagsAsText) {
  // A tag without its end stays as text, but a complete one with senseless values is dropped. Of a
  // link, only the part between the first two hyphens is shown. The byte 0xFF and the character
  // cut off after it become one replacement character each.
  const std::pair<const char*, const char*> cases[] = {
      {"</F01,22,255-255-255-255,noneF/>攻击</F1,20,22-210-53-255,noneF/>+5", "攻击+5"},
      {"一行\\n二行\n三行", "一行\n二行\n三行"},
      {"花费</Tres/no such picture.png,0,-12,T/>300", "花费300"},
      {"先</S充值面板-充值元宝-1S/>，</S打开设置面板-[立即设置]S/>", "先充值元宝，[立即设置]"},
      {"</F01,22,255-255", "</F01,22,255-255"},
      {"</F01</F01,22,0-0-0-255,noneF/>a</b></S", "</F01a</b></S"},
      {"</Fx,nan,?,noneF/>a</F9999999999,1e99,-5-999F/>b</FF/></TT/></SS/>c", "abc"},
      {"a\xff\xe4\xb8", "a\xef\xbf\xbd\xef\xbf\xbd"},
      {"", ""},
  };
  for (const auto& [markup, text] : cases) EXPECT_EQ(addLabel(markup, {50, 0}).text(), text);
}

// Each text needs as much room as the one with written line breaks.
TEST(Label, WrapsWhereReadersExpectIt) {
  // A comma may not begin a line, so it takes the character before it along, and an opening quote
  // may not end one. A word moves down whole and is torn only if it is wider than a line. A change
  // of style inside a word is no place to break.
  const std::pair<const char*, const char*> cases[] = {
      {"一二三四五六七", "一二三四五\n六七"},   {"一二三四五，六七", "一二三四\n五，六七"},
      {"一二三四“五六”", "一二三四\n“五六”"},   {"ab abcdefgh ij", "ab\nabcdefgh\nij"},
      {"一二abcdefgh三", "一二\nabcdefgh\n三"}, {"ab </F1,20,0-0-0-255,noneF/>abcde</F1,20,9-9-9-255,noneF/>fgh", "ab\nabcdefgh"},
      {"mmmmmmmmmm", "mmmmm\nmmmmm"},           {"一二三四五\n六", "一二三四五\n六"},
  };
  for (const auto& [text, written] : cases) {
    // Five characters of size 20 fill the width of 100. The reference has no box and breaks only
    // where it is told to.
    Label& wrapped = addLabel("", {100, 0});
    Label& reference = addLabel("");
    wrapped.setStyle({1, 20});
    reference.setStyle({1, 20});
    wrapped.write(text);
    reference.write(written);
    EXPECT_EQ(wrapped.textSize(), reference.textSize()) << text;
  }
}

TEST(Label, BlanksTabsAndEmptyLinesCount) {
  const float line = addLabel("字").textSize().height;
  const auto width = [](const char* text) { return addLabel(text).textSize().width; };
  EXPECT_EQ(addLabel("字\n\n字").textSize().height, 3 * line);
  // A line break at the end adds no line.
  EXPECT_EQ(addLabel("字\n").textSize().height, line);
  EXPECT_EQ(addLabel("").textSize(), Size{});
  EXPECT_GT(width("a    b"), width("a  b"));
  // Two tabs lead to the same column after names of two to four characters, whichever colon is
  // used, so that the values stand below each other.
  for (const char* text :
       {"攻击:\t\t12", "暴击率:\t\t12", "物理防御:\t\t12", "攻击：\t\t12", "物理防御：\t\t12", "防御\t:\t12", "物理防御\t:\t12"})
    EXPECT_EQ(width(text), width("生命:\t\t12")) << text;
  // Four tabs are as wide as two of these characters.
  EXPECT_EQ(width("\t\t\t\t字"), width("字字字"));
}

TEST(Label, GetsSmallerInABoxForOneLineAndWrapsInOthers) {
  const char* const text = "获取服务器列表";
  const Size whole = addLabel(text).textSize();
  // The box has room for a single line, so the text shrinks to 80 % of its width instead of
  // wrapping.
  Label& label = addLabel(text, {whole.width * 0.8f, whole.height});
  EXPECT_LE(label.textSize().width, whole.width * 0.8f);
  EXPECT_LT(label.textSize().height, whole.height);
  label.setShrinkToFit(false);
  // Without shrinking, the same box gets two lines in full size.
  EXPECT_EQ(label.textSize().height, 2 * whole.height);
  label.setShrinkToFit(true);
  label.setSize({whole.width * 0.8f, whole.height * 3});
  EXPECT_EQ(label.textSize().height, 2 * whole.height);
  // The size is worked out anew from the full one, so nothing remains of the earlier shrinking.
  label.setSize({whole.width, whole.height});
  EXPECT_EQ(label.textSize(), whole);
}

TEST(Label, ANumberIsNeverTornWhileItCanBeRead) {
  const Size whole = addLabel("24493720").textSize();
  // At 55 % of its width the number still shrinks onto one line. At 40 % it would get too small
  // and is broken after all, while words are already broken at 55 %.
  EXPECT_LE(addLabel("24493720", {whole.width * 0.55f, whole.height * 1.5f}).textSize().height, whole.height);
  EXPECT_GT(addLabel("24493720", {whole.width * 0.4f, whole.height * 1.5f}).textSize().height, whole.height);
  const Size words = addLabel("获取服务器列表").textSize();
  EXPECT_GT(addLabel("获取服务器列表", {words.width * 0.55f, words.height * 1.5f}).textSize().height, words.height);
}

TEST(Label, APictureIsAsLargeAsItWasDrawnButLeavesTheLinesAroundAlone) {
  const OwnFiles files;
  for (const int side : {30, 40, 256}) {
    files.write(std::to_string(side) + ".png", plainPicture(side, side));
    const Label& label = addLabel("</T" + std::to_string(side) + ".png,0,-12T/></F1,20,0-0-0-255,noneF/>300");
    const float letters = addLabel("</F1,20,0-0-0-255,noneF/>300").textSize().width;
    // Without the width of the letters, the picture's own remains: 30 and 40 as drawn, but 44 for
    // the one of 256.
    EXPECT_NEAR(label.textSize().width - letters, std::min(side, 44), 1) << side;
  }
}

TEST(Label, GetsSmallerWhereItWouldCoverWhatStandsBelow) {
  const char* const text = "获取服务器列表获取服务器列表获取服务器列表";
  const Size line = addLabel("获取服务器列表").textSize();
  const auto heightOf = [](const Label& label) {
    DrawList drawn;
    Painter painter(drawn);
    label.draw(painter);
    // Measures from the lowest to the highest vertex, because textSize() doesn't tell that the
    // text was drawn smaller.
    const auto [lowest, highest] = std::ranges::minmax(drawn.vertices, {}, [](const auto& vertex) { return vertex.y; });
    return highest.y - lowest.y;
  };
  Label& label = addLabel(text, {line.width, line.height * 3});
  const float whole = heightOf(label);
  // The text needs three lines and gets room for 2.3, so it is drawn smaller.
  label.setSize({line.width, line.height * 2.3f});
  EXPECT_LT(heightOf(label), whole * 0.9f);
  EXPECT_EQ(label.textSize().height, line.height * 3) << "who makes room for it has to know";
  label.setSize({line.width, line.height * 3});
  EXPECT_EQ(heightOf(label), whole);
}

TEST(Label, LinksTakeTapsWhileTheirTextChanges) {
  std::string followed;
  Label& label = addLabel("还有5秒，</S充值面板-充值元宝-1-2S/>", {300, 60});
  const LinkHandler handler = [&](const std::string& action, const std::string& text, const std::string& parameter) {
    // Noted before the label is written anew, since that removes the link that is being followed.
    followed += action + "|" + text + "|" + parameter + ";";
    label.write("好");
  };
  followLinks(handler);
  ASSERT_EQ(label.children().size(), 1u);
  const NodeRef link = label.children()[0];
  const Vec2 place = link->screenPoint(link->centre());
  // Hits the plain text to the left of the link and must follow nothing.
  tapAt(place - Vec2{100, 0});
  touchBegan(place);
  // The new text has the same link, so the finger that went down before the change still completes
  // its tap.
  label.write("还有4秒，</S充值面板-充值元宝-1-2S/>");
  touchEnded(place);
  // Only the first two hyphens separate, so the parameter keeps its own.
  EXPECT_EQ(followed, "充值面板|充值元宝|1-2;");
  EXPECT_FALSE(link);

  label.write("</S福利中心-月卡特权-33S/>");
  // The copy needs links that work and report to the copy's own handler.
  Label& copy = stage().add(Held<Label>(static_cast<Label*>(label.clone().get())));
  copy.onLink([&](auto&, auto&, auto& parameter) { followed = parameter; });
  copy.children()[0]->tap();
  EXPECT_EQ(followed, "33");
}

}  // namespace
