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
#include "engine/image.h"
#include "engine/label.h"
#include "engine/sight.h"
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

  static void pass(float seconds) {
    for (float passed = 0; passed + 1e-4f < seconds; passed += 1 / 60.f) passFrame(1 / 60.f);
  }

  // Whether it becomes so within these seconds; time passes no further than it has to.
  template <class Condition>
  static bool soon(float seconds, Condition condition) {
    for (float passed = 0; passed < seconds && !condition(); passed += 0.1f) pass(0.1f);
    return condition();
  }

  // Plays on in the practice world, with a hero of level 85.
  void enterPracticeWorld() {
    visitorComes();
    for (int tenths = 0; tenths < 100 && !Map_GetNowMapData().MapID; ++tenths) pass(0.1f);
    pass(0.5f);
  }

  // The widget with this tag on the uppermost screen that shows it, or nothing.
  NodeRef shown(Tag tag) {
    for (Node* layer : {&G_MsgLayer(), &G_UILayer(), &G_HudLayer()}) {
      const auto& roots = layer->children();
      for (auto root = roots.rbegin(); root != roots.rend(); ++root)
        if (NodeRef found = (*root)->find(tag); found && found->onScreen()) return found;
    }
    return {};
  }
  bool shows(Tag tag) { return static_cast<bool>(shown(tag)); }
  std::string text(Tag tag) {
    const NodeRef widget = shown(tag);
    if (const auto* label = dynamic_cast<Label*>(widget.get())) return label->text();
    if (const auto* edit = dynamic_cast<Edit*>(widget.get())) return edit->text();
    return widget ? "(no text)" : "(not shown)";
  }

  // Whether the player can read these words anywhere.
  static bool reads(std::string_view words, const Node& below = stage()) { return withWords(words, below); }
  static const Node* withWords(std::string_view words, const Node& below) {
    if (!below.visible()) return nullptr;
    const auto& children = below.children();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
      if (const Node* found = withWords(words, **child)) return found;
    const auto says = [words](const std::string& text) { return text.find(words) != text.npos; };
    const auto* label = dynamic_cast<const Label*>(&below);
    const auto* image = dynamic_cast<const Image*>(&below);
    const StandIn* icon = image ? standInFor(image->path()) : nullptr;  // some bear their name
    return (label && says(label->text())) || (icon && (says(icon->name) || says(icon->text))) ? &below : nullptr;
  }

  // On the way between maps the player waits.
  void arrive() {
    for (int tenths = 0; tenths < 20 && isOpen("Loading"); ++tenths) pass(0.1f);
  }

  // With a finger on the middle of the widget; what covers it gets the tap in its place.
  void tap(Tag tag) {
    arrive();
    const NodeRef widget = shown(tag);
    ASSERT_TRUE(widget) << "nothing to tap: " << (tag.name() ? tag.name() : std::to_string(tag));
    tap(*widget);
  }
  // On the words that the player reads, the uppermost if they stand in several places.
  void tap(const char* words) { tap(std::string_view(words)); }
  void tap(std::string_view words) {
    arrive();
    const Node* label = withWords(words, stage());
    ASSERT_TRUE(label) << "nobody can read: " << words << " (a widget of that name is Tag(\"" << words << "\"))";
    tap(*label);
  }
  // The row of a list on a screen that bears the name, or nothing; and what it offers.
  static const Node* rowOf(std::string_view name) {
    const Node* found = withWords(name, G_UILayer());
    while (found && !found->isRow) found = found->parent();
    return found;
  }
  void tapIn(std::string_view row, std::string_view words) {
    const Node* where = rowOf(row);
    ASSERT_TRUE(where) << row;
    const Node* label = withWords(words, *where);
    ASSERT_TRUE(label) << row << " doesn't offer " << words;
    tap(*label);
    pass(0.2f);
  }
  static void tap(const Node& widget) {
    const NodeRef seen(const_cast<Node&>(widget));
    tapAt([seen] { return seen->screenPoint(seen->centre()); });  // it may slide in
  }
  static void tapAt(Vec2 point) {
    tapAt([point] { return point; });
  }
  // Nobody taps what he hasn't seen yet.
  static void tapAt(const std::function<Vec2()>& place) {
    for (int frame = 0; frame < 30 && isTooNewToTap(place()); ++frame) pass(1 / 60.f);
    touch(place());
  }
  static void touch(Vec2 point) {
    touchBegan(point);
    touchEnded(point);
  }
  // The second tap comes before he has seen what the first one did.
  void doubleTap(Tag tag) {
    arrive();
    const NodeRef widget = shown(tag);
    ASSERT_TRUE(widget) << "nothing to tap: " << (tag.name() ? tag.name() : std::to_string(tag));
    const Vec2 middle = widget->screenPoint(widget->centre());
    tap(*widget);
    pass(0.15f);
    touch(middle);
  }
  void type(Tag tag, const std::string& words) {
    tap(tag);
    ASSERT_TRUE(focused()) << "no field to type in: " << tag;
    focused()->typed(words);
  }

  static bool isOpen(std::string_view screen) {
    const SlotBase* slot = findScreen(screen);
    return slot && *slot;
  }
};
