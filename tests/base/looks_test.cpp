/*
 * Checks the looks laid over pictures: cool-downs, shine and blinking. Most of them are child
 * nodes of the picture, so the number of children tells whether one was replaced, doubled or
 * removed. Cool-downs advance with passFrame and report to a callback, whose answer decides
 * whether they go on.
 */
#include "base/looks.h"

#include <gmock/gmock.h>

#include "engine/stage.h"

namespace {

TEST(Looks, CoolDownTellsTheTimeLeftAndEndsOnce) {
  Node& icon = stage().addNew<Image>();
  std::vector<float> told;
  FUN_Shader_CD(icon, 5, 5);
  // One second is left of ten. Steps of 0.25 give four calls down to 0, and the other four frames
  // none. The comma lets the callback note the time and answer true.
  FUN_Shader_CD(icon, 1, 10, [&](float left) { return told.push_back(left), true; });
  EXPECT_EQ(icon.children().size(), 1u);  // the second cool-down has replaced the first one
  icon.setVisible(false);                 // it goes on while the HUD is hidden
  for (int frame = 0; frame < 8; ++frame) passFrame(0.25f);
  EXPECT_THAT(told, testing::ElementsAre(0.75f, 0.5f, 0.25f, 0.f));
  EXPECT_TRUE(icon.children().empty());
}

TEST(Looks, CoolDownEndsAtAFalseAnswerOrByClosing) {
  Node& icon = stage().addNew<Image>();
  int calls = 0;
  FUN_Shader_CD(icon, 5, 5, [&](float) { return ++calls < 2; });
  for (int frame = 0; frame < 5; ++frame) passFrame(0.1f);
  EXPECT_EQ(calls, 2);
  // Closes the cool-down from within its own callback and then answers 3, which counts as true. It
  // must end all the same.
  FUN_Shader_CD(icon, 5, 5, [&](float) { return FUN_Shader_Close(icon), ++calls; });
  for (int frame = 0; frame < 5; ++frame) passFrame(0.1f);
  EXPECT_EQ(calls, 3);
  EXPECT_TRUE(icon.children().empty());
}

TEST(Looks, LeaveTouchAloneAndComeOff) {
  Image& button = stage().addNew<Image>();
  button.setSize({100, 50});
  int taps = 0;
  button.onTap([&] { ++taps; });
  const auto tap = [&] { touchBegan({0, 0}), touchEnded({0, 0}); };
  FUN_Shader_HD(button);
  tap();
  FUN_Shader_ShineAtten(button);
  g_CommonBlink(button);
  g_CommonBlink(button);
  // One child for the shine and one for the blinking, which the second call doesn't double.
  EXPECT_EQ(button.children().size(), 2u);
  tap();
  EXPECT_EQ(taps, 2);
  FUN_Shader_Close(button);
  EXPECT_EQ(button.look(), Look::plain);
  g_CommonBlink(button, false);
  // Switching off what is already off does nothing.
  g_CommonBlink(button, false);
  EXPECT_TRUE(button.children().empty());
}

TEST(Looks, AMarkThatWasHiddenAtFirstBlinksOnceItIsShown) {
  Image& mark = stage().addNew<Image>();
  mark.setVisible(false);
  g_CommonBlink(mark);
  mark.setVisible(true);
  // No frame has passed since it was shown, so the blinking part must be visible at once.
  EXPECT_TRUE(mark.children().front()->children().front()->onScreen());
}

}  // namespace
