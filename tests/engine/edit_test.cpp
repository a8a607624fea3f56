/*
 * Types, taps and presses keys in a text field as a player would, and checks its text, its caret
 * and when editing ends. A tap on the field makes it the focused target, which then receives typed
 * text, unfinished words and keys. A tap elsewhere takes the focus away and ends the editing.
 */
#include "engine/edit.h"

#include <gtest/gtest.h>

namespace {

using Key = TextTarget::Key;

class EditTest : public testing::Test {
 protected:
  // The field spans 100 to 300 by 100 to 150, and the tap inside it gives each test a focused
  // field from the start.
  EditTest() {
    edit->setAnchor({0, 0});
    edit->setPosition(100, 100);
    edit->setSize({200, 50});
    edit->setMaxLength(8);
    edit->onEnd([this] { ++ends; });
    tapAt({250, 120});
  }
  void tapAt(Vec2 point) {
    touchBegan(point);
    touchEnded(point);
  }
  void press(std::initializer_list<Key> keys) {
    for (const Key key : keys) focused()->pressed(key);
  }

  int ends = 0;
  // Becomes empty when the field is removed, which a test relies on.
  Ref<Edit> edit = stage().addNew<Edit>();
};

TEST_F(EditTest, CountsCharactersAndDropsWhatIsNoLine) {
  focused()->typed("剑\r\n侠\t\x7f传\xe2\x80\xa8");
  EXPECT_EQ(edit->text(), "剑侠传");
  // Three characters are there, so five of the eight fit. Bytes don't count: each of these takes
  // three.
  focused()->typed("一二三四五六七八");
  EXPECT_EQ(edit->text(), "剑侠传一二三四五");
  edit->write("123456789");
  EXPECT_EQ(edit->text(), "12345678");
}

TEST_F(EditTest, IsEditedWithKeysAndTaps) {
  focused()->typed("剑a侠");
  // Removes the "a" and goes to the start; the second left at the end has nowhere to go. After
  // "x", two removes take the other characters, and the third finds nothing.
  press({Key::left, Key::backspace, Key::left, Key::left});
  focused()->typed("x");
  press({Key::remove, Key::remove, Key::remove, Key::end});
  focused()->typed("江湖");
  EXPECT_EQ(edit->text(), "x江湖");
  tapAt({102, 120});
  focused()->typed("1");
  tapAt({298, 120});
  focused()->typed("2");
  EXPECT_EQ(edit->text(), "1x江湖2");
}

TEST_F(EditTest, WhatIsTypedTakesThePlaceOfAMarkedText) {
  // Marks the whole text, does one thing, then types "1", which shows whether the mark was still
  // there and where the caret is.
  const auto after = [this](const std::function<void()>& edited) {
    edit->write("剑侠");
    press({Key::all});
    edited();
    focused()->typed("1");
    return edit->text();
  };
  EXPECT_EQ(after([] {}), "1");
  EXPECT_EQ(after([this] { press({Key::backspace}); }), "1");
  EXPECT_EQ(after([] { focused()->composing("hao", 3); }), "1");
  EXPECT_EQ(after([] { focused()->typed(""); }), "1");
  EXPECT_EQ(after([this] { press({Key::left}); }), "1剑侠");
  EXPECT_EQ(after([this] { press({Key::right}); }), "剑侠1");
  EXPECT_EQ(after([this] { tapAt({102, 120}); }), "1剑侠");
  press({Key::all});
  tapAt({10, 10});
  EXPECT_EQ(edit->text(), "1剑侠");
}

TEST_F(EditTest, ACentredTextIsEditedWhereItStands) {
  edit->setCentred(true);
  focused()->typed("剑侠");
  EXPECT_GT(focused()->caret().x, 200);
  // The middle of the field lies between the two characters.
  tapAt({200, 120});
  EXPECT_NEAR(focused()->caret().x, 200, 1);
  focused()->typed("传");
  EXPECT_EQ(edit->text(), "剑传侠");
}

TEST_F(EditTest, AnUnfinishedWordIsNoTextYet) {
  focused()->typed("你");
  const float before = focused()->caret().x;
  focused()->composing("hao", 3);
  tapAt({102, 120});
  press({Key::backspace});
  EXPECT_EQ(edit->text(), "你");
  EXPECT_GT(focused()->caret().x, before);
  // The unfinished word is cleared before the final one is typed.
  focused()->composing("", 0);
  focused()->typed("好");
  EXPECT_EQ(edit->text(), "你好");
}

TEST_F(EditTest, AnUnfinishedWordStaysAsItStandsWhenThePlayerTapsElsewhere) {
  focused()->typed("你");
  focused()->composing("ok", 1);
  tapAt({10, 10});
  EXPECT_EQ(edit->text(), "你ok");
}

TEST_F(EditTest, ALongTextKeepsTheCaretInTheField) {
  edit->setMaxLength(100);
  focused()->typed(std::string(100, 'm'));
  EXPECT_LE(focused()->caret().right(), 300);
  press({Key::home});
  EXPECT_GE(focused()->caret().x, 100);
}

TEST_F(EditTest, EndsOnceWithEnterATapElsewhereOrOutOfSight) {
  press({Key::enter});
  EXPECT_EQ(ends, 1);
  // Even a fully transparent field can be tapped and keeps the focus, but a hidden one loses it as
  // frames pass.
  edit->setOpacity(0);
  tapAt({250, 120});
  ASSERT_TRUE(focused());
  tapAt({10, 10});
  EXPECT_EQ(ends, 2);
  EXPECT_FALSE(focused());
  tapAt({250, 120});
  edit->setVisible(false);
  for (int frame = 0; frame < 60; ++frame) passFrame(1 / 60.f);
  EXPECT_FALSE(focused());
  EXPECT_EQ(ends, 3);
}

TEST_F(EditTest, MayGoAwayWhileThePlayerTypes) {
  edit->remove();
  EXPECT_FALSE(edit);
  EXPECT_FALSE(focused());
  // Removal isn't an end of editing, so the callback isn't called.
  EXPECT_EQ(ends, 0);
}

}  // namespace
