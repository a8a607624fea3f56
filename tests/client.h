// A client without a window. A test does what a player does: it taps widgets, lets time pass, and checks what the screens show.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <iostream>

#include "base/client.h"
#include "base/page.h"
#include "base/random.h"
#include "base/screen_stack.h"
#include "engine/change.h"
#include "engine/edit.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/sight.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "own_files.h"
#include "screens/start.h"
#include "world/map.h"

// Returns the words that the node itself shows: those of a label, or of a replacement picture.
inline std::string ownWords(const Node& node) {
  if (const auto* label = dynamic_cast<const Label*>(&node)) return label->text();
  const auto* image = dynamic_cast<const Image*>(&node);
  const StandIn* icon = image ? standInFor(image->path()) : nullptr;
  return icon ? icon->name + icon->text : "";
}

// Prints what the player reads when a check fails: a line for each page and notice, the uppermost last.
class Witness : public testing::EmptyTestEventListener {
 public:
  Witness() { testing::UnitTest::GetInstance()->listeners().Append(this); }
  ~Witness() override { testing::UnitTest::GetInstance()->listeners().Release(this); }

 private:
  void OnTestPartResult(const testing::TestPartResult& check) override {
    if (!check.failed()) return;
    std::string seen;
    for (const Held<Node>& layer : stage().children()) {
      if (!layer->visible()) continue;  // a page may hide the HUD
      for (const Held<Node>& page : layer->children())
        if (const std::string words = wordsOn(*page); !words.empty()) seen += "  " + page->name + words + "\n";
    }
    if (changeTo(told, seen)) std::cout << "The player reads:\n" << seen << std::flush;
  }
  static std::string wordsOn(const Node& node) {
    if (!node.visible()) return "";
    std::string words = ownWords(node);
    if (!words.empty()) words.insert(0, " | ");
    for (const Held<Node>& child : node.children()) words += wordsOn(*child);
    return words;
  }
  std::string told;
};

class Client : public testing::Test, protected OwnFiles {
 protected:
  Client() {
    useTestClock(1'800'000'000);
    dice().seed();
    startClient({RESOURCES, BUILT_RESOURCES});
    for (SlotBase* screen : screens()) screen->close();  // tests open the screens that they need
  }
  // A test must not leave problems in the log, unless it has checked and cleared them.
  void TearDown() override { EXPECT_THAT(problems, testing::IsEmpty()); }

  static void pass(float seconds) {
    for (float passed = 0; passed + 1e-4f < seconds; passed += 1 / 60.f) passFrame(1 / 60.f);
  }

  // Lets time pass until the condition is true, but not longer than `seconds`. Returns whether it is.
  template <class Condition>
  static bool soon(float seconds, Condition condition) {
    for (float passed = 0; passed < seconds && !condition(); passed += 0.1f) pass(0.1f);
    return condition();
  }

  // Enters the practice world with a rich hero of level 85.
  void enterPracticeWorld() {
    visitorComes();
    for (int tenths = 0; tenths < 100 && !Map_GetNowMapData().MapID; ++tenths) pass(0.1f);
    pass(0.5f);
  }

  // Returns the widget with this tag on the uppermost screen that shows it, or nothing.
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

  // Returns whether the player can read these words anywhere.
  static bool reads(std::string_view words, const Node& below = stage()) { return withWords(words, below); }
  static const Node* withWords(std::string_view words, const Node& below) {
    if (!below.visible()) return nullptr;
    const auto& children = below.children();
    for (auto child = children.rbegin(); child != children.rend(); ++child)
      if (const Node* found = withWords(words, **child)) return found;
    const std::string own = ownWords(below);
    return !own.empty() && own.find(words) != own.npos ? &below : nullptr;
  }

  // Waits until the hero has come to another map.
  void arrive() {
    for (int tenths = 0; tenths < 20 && isOpen("Loading"); ++tenths) pass(0.1f);
  }

  // Taps the middle of the widget. If another widget covers it, that one gets the tap.
  void tap(Tag tag) {
    arrive();
    const NodeRef widget = shown(tag);
    ASSERT_TRUE(widget) << "nothing to tap: " << (tag.name() ? tag.name() : std::to_string(tag));
    tap(*widget);
  }
  // Taps the widget with these words, the uppermost one if there are several.
  void tap(const char* words) { tap(std::string_view(words)); }
  void tap(std::string_view words) {
    arrive();
    const Node* label = withWords(words, stage());
    ASSERT_TRUE(label) << "nobody can read: " << words << " (a widget of that name is Tag(\"" << words << "\"))";
    tap(*label);
  }
  // Returns the row of a list that contains this name, or nothing. The next function taps these words in such a row.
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
    tapAt([seen] { return seen->screenPoint(seen->centre()); });  // the widget may still be moving
  }
  static void tapAt(Vec2 point) {
    tapAt([point] { return point; });
  }
  // Waits until the player has had time to see what is there, and taps it.
  static void tapAt(const std::function<Vec2()>& place) {
    for (int frame = 0; frame < 60 && isTooNewToTap(place()); ++frame) pass(1 / 60.f);
    touch(place());
  }
  static void touch(Vec2 point) {
    touchBegan(point);
    touchEnded(point);
  }
  // Taps a second time before the player can have seen what the first tap did.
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

 private:
  const Witness witness;
};
