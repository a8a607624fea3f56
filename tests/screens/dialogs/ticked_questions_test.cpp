/*
 * Covers the question with a tick box, and the ways to skip such a question once he has agreed
 * with the box ticked. The first tests watch the dialog itself. The others go through askUnless,
 * which runs the action at once if an earlier ticked yes still counts, and asks otherwise. One
 * kind of yes lasts until the next sign-in, the other for one hero and one day.
 */
#include "screens/dialogs.h"

#include "base/local_data.h"
#include "client.h"
#include "screens/kit/todays_yes.h"
#include "state/per_sign_in.h"

namespace {

using testing::ElementsAre;

constexpr int question = 5307, left = 18497, right = 8358, closeButton = 43432, emptyBox = 51277, tick = 22256;

class TickedQuestions : public Client {
 protected:
  std::vector<std::string> said;
  // Sets the three answers on a copy of the given choice, so that a test can pass other settings,
  // such as ticked, and keep them.
  Choice noting(Choice choice = {}) {
    const auto note = [this](const char* what) {
      return [this, what](bool ticked) { said.push_back(std::string(what) + (ticked ? " ticked" : "")); };
    };
    choice.onLeft = note("no");
    choice.onRight = note("yes");
    choice.onClose = [this] { said.push_back("closed"); };
    return choice;
  }
};

TEST_F(TickedQuestions, TellTheAnswerWhetherTheBoxIsTicked) {
  PushUI(UI_CommonTipBox4("是否花费100元宝？", noting()));
  EXPECT_EQ(text(question), "是否花费100元宝？");
  EXPECT_TRUE(reads("本次登录不再提示"));
  EXPECT_FALSE(UI_CommonTipBox4("another"));
  tap(emptyBox);
  EXPECT_TRUE(shows(tick) && !shows(emptyBox));
  tap(right);
  EXPECT_FALSE(shows(question));

  PushUI(UI_CommonTipBox4("again", noting({.ticked = true})));
  tap(tick);
  EXPECT_TRUE(!shows(tick) && shows(emptyBox));
  tap(left);

  PushUI(UI_CommonTipBox4("and again", noting({.ticked = true})));
  tap(closeButton);
  PushUI(UI_CommonTipBox4("in vain", noting()));
  // Closing by code tells nothing, not even closed, so the list ends with what the cross said
  // before.
  CloseUI_CommonTipBox4();
  EXPECT_THAT(said, ElementsAre("yes ticked", "no", "closed"));
}

TEST_F(TickedQuestions, TellEveryChangeOfTheBox) {
  PushUI(UI_CommonTipBox4("?", {.onCheck = [this](bool ticked) { said.push_back(ticked ? "on" : "off"); }}));
  tap(emptyBox);
  tap(tick);
  // Two taps give three entries, because onCheck also tells the state in which the box opens.
  EXPECT_THAT(said, ElementsAre("off", "on", "off"));
}

// One memory for each question, so silencing the first leaves the second asking.
PerSignIn<bool> payAtOnce, drawAtOnce;

TEST_F(TickedQuestions, AreSilencedOneByOneUntilHeLeaves) {
  int paid = 0;
  const auto pay = [&] { askUnless(payAtOnce, "付款？", [&] { ++paid; }); };
  pay();
  tap(emptyBox);
  tap(left);  // a tick without an agreement doesn't count
  pay();
  EXPECT_EQ(paid, 0);
  tap(emptyBox);
  tap(right);
  endLogin();  // this also happens when the connection breaks
  // The ticked yes has paid once. This call pays again without a question, which makes two.
  pay();
  EXPECT_EQ(paid, 2);
  EXPECT_FALSE(shows(question));

  // The first pay() runs silently and makes three. The new sign-in then wipes the yes, so the
  // second pay() has to ask.
  askUnless(drawAtOnce, "抽奖？", [&] { pay(), signInBegins(), pay(); });
  EXPECT_EQ(text(question), "抽奖？");
  tap(right);  // the answer to the first question leads to the second
  EXPECT_EQ(paid, 3);
  EXPECT_EQ(text(question), "付款？");
}

TodaysYes buyAtOnce{"buys"};

TEST_F(TickedQuestions, AreSilencedForADay) {
  constexpr std::int64_t hero = 7, day = 24 * 60 * 60;
  const auto asks = [&] {
    askUnless(buyAtOnce, "购买？", [] {});
    const bool asked = shows(question);
    // Closes by code, so that looking whether the question comes up doesn't answer it.
    CloseUI_CommonTipBox4();
    return asked;
  };
  setLocalDataOwner(hero);
  askUnless(buyAtOnce, "购买？", [] {});
  EXPECT_TRUE(reads("今日不再提示"));
  tap(emptyBox);
  tap(right);
  EXPECT_FALSE(asks());
  endLogin();
  setLocalDataOwner(hero);
  EXPECT_FALSE(asks()) << "he comes again on the same day";
  setLocalDataOwner(hero + 1);
  EXPECT_TRUE(asks()) << "another hero hasn't said so";
  // Back to the first hero before the clock moves, so that the day is what makes the question
  // return.
  setLocalDataOwner(hero);
  useTestClock(1'800'000'000 + day);
  EXPECT_TRUE(asks());
}

TEST_F(TickedQuestions, GrowWithTheirText) {
  const auto frameHeight = [this](const std::string& words) {
    // A second question of this kind would be refused while the last one is open.
    CloseUI_CommonTipBox4();
    PushUI(UI_CommonTipBox4(words));
    const NodeRef label = shown(question);
    EXPECT_LE(label->find<Label>(question)->textSize().height, label->size().height);
    return shown(closeButton)->parent()->size().height;
  };
  std::string words;
  for (int i = 0; i < 12; ++i) words += "是否放弃当前的超级奖励，并刷新？";
  // Short texts share one height, so the frame has a least size and grows when the words need
  // more.
  EXPECT_EQ(frameHeight("短"), frameHeight("也短"));
  EXPECT_GT(frameHeight(words), frameHeight("短") + 100);
}

TEST_F(TickedQuestions, RulesWithoutATextAreThoseOfThePumpkins) {
  PushUI(UI_ActivityPumpkin_Explain());
  EXPECT_TRUE(reads("每日消除机会仅有5次，特惠活动中已累计充值徽章达到10个的玩家"));
  EXPECT_FALSE(UI_ActivityPumpkin_Explain("others"));
  tap(30390);
  PushUI(UI_ActivityPumpkin_Explain("others"));
  EXPECT_TRUE(reads("others"));
  EXPECT_FALSE(reads("消除"));
}

}  // namespace
