// A client without a window. A test plays as a player does: it taps widgets, lets time pass, and looks at what
// the screens say.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "base/client.h"
#include "base/map.h"
#include "base/page.h"
#include "base/screen_stack.h"
#include "engine/edit.h"
#include "engine/label.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "own_files.h"

class Client : public testing::Test, protected OwnFiles {
 protected:
  Client() {
    useTestClock(1'800'000'000);
    startClient({RESOURCES, BUILT_RESOURCES});
    for (SlotBase* screen : screens()) screen->close();  // a test opens what it needs
  }
  // The log holds no problem at the end of a test, unless the test has looked at it and cleared it.
  void TearDown() override { EXPECT_THAT(problems, testing::IsEmpty()); }

  void pass(float seconds) {
    for (float passed = 0; passed + 1e-4f < seconds; passed += 1 / 60.f) passFrame(1 / 60.f);
  }

  // Plays on in the practice world, with a hero of level 85.
  void enterPracticeWorld() {
    visitorComes();
    for (int tenths = 0; tenths < 100 && !Map_GetNowMapData().MapID; ++tenths) pass(0.1f);
    pass(0.5f);
  }

  // The widget with this tag on the uppermost screen that shows it, or nothing.
  NodeRef shown(int tag) {
    for (Node* layer : {&G_MsgLayer(), &G_UILayer(), &G_HudLayer()}) {
      const auto& roots = layer->children();
      for (auto root = roots.rbegin(); root != roots.rend(); ++root)
        if (NodeRef found = (*root)->find(tag); found && found->onScreen()) return found;
    }
    return {};
  }
  bool shows(int tag) { return static_cast<bool>(shown(tag)); }
  std::string text(int tag) {
    const NodeRef widget = shown(tag);
    if (const auto* label = dynamic_cast<Label*>(widget.get())) return label->text();
    if (const auto* edit = dynamic_cast<Edit*>(widget.get())) return edit->text();
    return widget ? "(no text)" : "(not shown)";
  }

  // Whether the player can read these words anywhere.
  static bool reads(std::string_view words, const Node& below = stage()) {
    if (!below.visible()) return false;
    const auto* label = dynamic_cast<const Label*>(&below);
    if (label && label->text().find(words) != std::string::npos) return true;
    return std::ranges::any_of(below.children(), [&](const Held<Node>& child) { return reads(words, *child); });
  }

  // With a finger on the middle of the widget; what covers it gets the tap in its place.
  void tap(int tag) {
    const NodeRef widget = shown(tag);
    ASSERT_TRUE(widget) << "nothing to tap: " << tag;
    const Vec2 middle = widget->screenPoint(widget->centre());
    touchBegan(middle);
    touchEnded(middle);
  }
  void type(int tag, const std::string& words) {
    tap(tag);
    ASSERT_TRUE(focused()) << "no field to type in: " << tag;
    focused()->typed(words);
  }

  static bool isOpen(std::string_view screen) {
    const SlotBase* slot = findScreen(screen);
    return slot && *slot;
  }
};
