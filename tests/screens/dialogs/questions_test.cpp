/*
 * Drives the common questions and notices as a page would: build one, push it, tap a tagged
 * button, then see which functions ran and in what order. Many tests share the list that note()
 * fills and answers() empties. A kind that is already open refuses a second dialog by returning an
 * empty reference. Later tests tie a question to the page that asked it, and check that long texts
 * stay clear of the buttons or can be scrolled.
 */
#include "screens/dialogs.h"

#include "client.h"
#include "screens/kit/word_menu.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Questions : public Client {
 protected:
  // Returns the answers since the last call.
  std::vector<std::string> answers() { return std::exchange(given, {}); }
  // The returned function keeps its own copy of the answer, since callers pass temporaries that
  // are gone when the dialog runs it. It also holds the fixture, which therefore has to outlive
  // the dialog.
  std::function<void()> note(const std::string& answer) {
    return [this, answer] { given.push_back(answer); };
  }
  std::vector<std::string> given;
};

TEST_F(Questions, AreAskedOneAtATime) {
  constexpr int words = 60456, cancel = 31795, ok = 37140, cross = 27444;
  const auto ask = [&](const std::string& text) {
    // A refused question gives an empty reference, which still goes to PushUI, so PushUI has to
    // bear it.
    const NodeRef root =
        UI_CommonTipBox(text, {.onOk = note(text + ": yes"), .onCancel = note(text + ": no"), .onClose = note(text + ": -")});
    PushUI(root);
    return static_cast<bool>(root);
  };
  const struct {
    int button;
    const char* answer;
  } cases[] = {{ok, "first: yes"}, {cancel, "first: no"}, {cross, "first: -"}};
  for (const auto& [button, answer] : cases) {
    EXPECT_TRUE(ask("first"));
    EXPECT_FALSE(ask("second"));
    // The refused second question must not have overwritten the words of the first.
    EXPECT_EQ(text(words), "first");
    tap(button);
    EXPECT_THAT(answers(), ElementsAre(answer));
    EXPECT_FALSE(shows(words));
  }
  ask("first");
  // Closing by code is not an answer: none of the three functions may run.
  CloseUI_CommonTipBox();
  EXPECT_FALSE(shows(words));
  EXPECT_THAT(answers(), IsEmpty());
}

TEST_F(Questions, OneMayFollowAnother) {
  constexpr int words = 60456, ok = 37140, cross = 27444;
  const auto next = [] { PushUI(UI_CommonTipBox("next")); };
  // onOk runs when the first dialog has already made room; otherwise the next question would be
  // refused and its words would not appear.
  PushUI(UI_CommonTipBox("first", {.onOk = next}));
  tap(ok);
  EXPECT_EQ(text(words), "next");
  tap(ok);
  PushUI(UI_CommonTipBox("first", {.onClose = next}));  // here, the second question comes while the first one is still open
  tap(cross);
  EXPECT_FALSE(shows(words));
}

TEST_F(Questions, CanBeRewrittenWhileTheyAreShown) {
  constexpr int words = 60456;
  const auto count = [](int seconds) { g_GetCommonTipsBox_MainNode()->find<Label>(words)->write(std::to_string(seconds)); };
  // count() looks the dialog up through g_GetCommonTipsBox_MainNode, so the node must already be
  // reachable there when onInit runs.
  PushUI(UI_CommonTipBox("", {.onInit = [&] { count(3); }}));
  EXPECT_EQ(text(words), "3");
  count(2);
  EXPECT_EQ(text(words), "2");
  CloseUI_CommonTipBox();
  EXPECT_FALSE(g_GetCommonTipsBox_MainNode());
}

TEST_F(Questions, CloseOnceTheyAreSettled) {
  constexpr int ok = 37140;
  for (const bool atOnce : {true, false}) {
    bool bought = false;
    // The question is a function here, asked again while the dialog is open. An empty text means
    // that the matter is settled, and the dialog closes without an answer.
    PushUI(UI_CommonTipBox([&] { return std::string(bought ? "" : "buy it?"); }, {.onOk = note("yes")}));
    bought = true;
    // In the first round no time passes before the tap, so the button itself must ask for the text
    // again and hold back the yes. The second round taps nothing and lets the dialog notice by
    // itself.
    atOnce ? shown(ok)->tap() : pass(0.1f);
    EXPECT_FALSE(reads("buy it?"));
    EXPECT_FALSE(shows(ok));
    EXPECT_THAT(answers(), IsEmpty());
  }
  PushUI(UI_CommonTipBox([] { return std::string(); }, {.onOk = note("yes")}));
  pass(0.1f);
  EXPECT_FALSE(shows(ok)) << "it was settled before he tapped";
}

TEST_F(Questions, EndWithThePageThatAsked) {
  const std::function<NodeRef()> kinds[] = {
      [] { return UI_CommonTipBox("buy it?"); },        [] { return UI_CommonTipBox2("buy it?"); },
      [] { return UI_CommonTipBox3("buy it?"); },       [] { return UI_CommonTipBox4("buy it?"); },
      [] { return UI_CommonBuyTipBox("buy it?", {}); }, [] { return UI_CommonSlideTipBox("buy it?", {}); },
      [] { return UI_WordMenu({{"buy it?", [] {}}}); }};
  for (const auto& ask : kinds)
    // The question is asked while the page closes by the same tap, or while it stays open
    for (const bool leavesIt : {false, true}) {
      // ask refers into the array, so the difference of the two addresses is the index of the
      // kind, which a failure then names.
      SCOPED_TRACE(&ask - kinds);
      const NodeRef page = UI_CommonTipBox5("rules");
      PushUI(page);
      const NodeRef button = page->find("close");
      button->onTap([&] {
        PushUI(ask());
        if (leavesIt) CloseUI_CommonTipBox5();
      });
      button->tap();
      pass(0.1f);
      EXPECT_TRUE(reads("buy it?"));
      CloseUI_CommonTipBox5();
      pass(0.1f);
      // A question whose page left with the same tap stands on its own and survives. One whose
      // page was still open goes when that page closes.
      EXPECT_EQ(reads("buy it?"), leavesIt);
      // Leaves nothing open, or the next round's question could be refused.
      for (SlotBase* screen : screens()) screen->close();
    }
}

TEST_F(Questions, ThatFollowAnotherEndWithThePageToo) {
  constexpr int ok = 37140;
  const NodeRef page = UI_CommonTipBox5("rules");
  PushUI(page);
  const NodeRef button = page->find("close");
  button->onTap([] { PushUI(UI_CommonTipBox("buy it?", {.onOk = [] { PushUI(UI_CommonTipBox2("for ingots?")); }})); });
  button->tap();
  pass(0.5f);
  tap(ok);
  pass(0.1f);
  EXPECT_TRUE(reads("for ingots?"));
  // The second question came from the answer to the first and not from the page itself, yet it
  // ends with the page: the tie is handed on from question to question.
  CloseUI_CommonTipBox5();
  pass(0.1f);
  EXPECT_FALSE(reads("for ingots?"));
}

TEST_F(Questions, TheSecondKindAnswersBeforeItCloses) {
  constexpr int words = 49116, cancel = 6245, ok = 8810, cross = 61306;
  const struct {
    int button;
    std::vector<std::string> answer;
  } cases[] = {{ok, {"yes", "refused"}}, {cancel, {"no"}}, {cross, {}}};
  for (const auto& [button, answer] : cases) {
    PushUI(UI_CommonTipBox2(
        "first",
        [&] {
          note("yes")();
          // This kind is still open while its yes runs, unlike the first kind, so asking again is
          // refused and the answers are yes, then refused.
          if (!UI_CommonTipBox2("next")) note("refused")();
        },
        note("no")));
    tap(button);
    EXPECT_EQ(answers(), answer);
    EXPECT_FALSE(shows(words));
  }
}

TEST_F(Questions, ANoticeTellsOfItsEndHoweverItComes) {
  constexpr int words = 48597, button = 35253, cross = 20633;
  const struct {
    // Being a function, it lets closing by code stand beside the two taps. Confirming tells read
    // and then closed; the other two ways tell closed alone, so onClose suits work that must
    // follow in each case.
    std::function<void()> end;
    std::vector<std::string> answer;
  } cases[] = {
      {[&] { tap(button); }, {"read", "closed"}}, {[&] { tap(cross); }, {"closed"}}, {CloseUI_CommonTipBox3, {"closed"}}};
  for (const auto& [end, answer] : cases) {
    PushUI(UI_CommonTipBox3("news", {.onConfirm = note("read"), .onClose = note("closed")}));
    EXPECT_FALSE(UI_CommonTipBox3("more news"));
    EXPECT_EQ(text(words), "news");
    end();
    EXPECT_EQ(answers(), answer);
    EXPECT_FALSE(shows(words));
  }
}

TEST_F(Questions, KeepTheirTextsClearOfTheirButtons) {
  std::string chapter;
  for (int line = 0; line < 12; ++line) chapter += "风急天高猿啸哀，渚清沙白鸟飞回。\n";
  const struct {
    std::function<NodeRef(const std::string&)> open;
    int words, button;
  } cases[] = {{[](const std::string& text) { return UI_CommonTipBox(text); }, 60456, 37140},
               {[](const std::string& text) { return UI_CommonTipBox2(text); }, 49116, 8810},
               {[](const std::string& text) { return UI_CommonTipBox3(text); }, 48597, 35253}};
  for (const auto& [open, words, button] : cases) {
    PushUI(open(chapter));
    const NodeRef label = shown(words), ok = shown(button);
    // The lower end of the text is the top of the label less the height of the text as laid out,
    // because the label's own box needn't end where its words do.
    const float end = label->screenPoint({0, label->size().height}).y - label->find<Label>(words)->textSize().height;
    EXPECT_GE(end, ok->screenPoint({0, ok->size().height}).y);
    // Pushing the button down to make room would satisfy the line above, so the button must also
    // still be on the screen.
    EXPECT_GE(ok->screenPoint({0, 0}).y, 0);
    tap(button);
  }
}

TEST_F(Questions, ALongTextIsReadByScrolling) {
  constexpr int area = 55181, cross = 21104;
  std::string chapter;
  for (int line = 0; line < 40; ++line) chapter += "无边落木萧萧下，不尽长江滚滚来。\n";
  PushUI(UI_CommonTipBox5(chapter + "潦倒新停浊酒杯。"));
  EXPECT_FALSE(UI_CommonTipBox5("another"));
  EXPECT_TRUE(reads("潦倒新停浊酒杯"));
  const auto scroll = shown(area)->find<Scroll>(area);
  EXPECT_FALSE(scroll->atEnd());
  tap(cross);
  EXPECT_FALSE(shows(area));
}

}  // namespace
