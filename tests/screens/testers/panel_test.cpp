/*
 * Drives the testers' panel through its two fields and its buttons. enter() fills both fields and
 * taps run: the second field names an action, which needs the right code in the first, while some
 * words in the first field work alone. Effects are read from open screens, switches and saved
 * data.
 */
#include "base/debug_switches.h"
#include "base/local_data.h"
#include "base/settings.h"
#include "client.h"
#include "screens/testers.h"
#include "state/resources.h"

namespace {

constexpr Tag word = "word", command = "command", run = "run";

struct TestersPanel : Client {
  TestersPanel() {
    enterPracticeWorld();
    PushUI(UI_GMTEST());
  }
  void enter(const std::string& first, const std::string& second) {
    widget<Edit>(word)->write(first);
    widget<Edit>(command)->write(second);
    tap(run);
  }
  template <class T>
  Ref<T> widget(int tag) {
    // The cast gives null when the widget with this tag is of another type, so T has to fit the
    // tag.
    return Ref<T>(dynamic_cast<T*>(shown(tag).get()));
  }
};

TEST_F(TestersPanel, RunsActionsForThoseWhoKnowTheCode) {
  enter("", "UI_AttDetail");  // without a code in the settings, no code is accepted
  EXPECT_FALSE(isOpen("AttDetail"));
  UtiltityTool.gmAccessCode = "204681gm";
  // One character is missing at the end, so a comparison of just the beginning would wrongly
  // accept it.
  enter("204681g", "UI_AttDetail");
  EXPECT_FALSE(isOpen("AttDetail"));
  enter("204681gm", "");
  enter("204681gm", "UI_AttDetail");
  EXPECT_TRUE(isOpen("AttDetail"));
  EXPECT_TRUE(reads("龙魄" + std::to_string(heldOf(GRT_SOUL))));
  findScreen("AttDetail")->close();
  // The right code opens the way to known actions, not to arbitrary calls: this one is reported as
  // a problem.
  enter("204681gm", "system(1)");
  EXPECT_EQ(std::exchange(problems, {}).size(), 1u);
}

TEST_F(TestersPanel, SwitchesThingsOffAndOn) {
  UtiltityTool.gmAccessCode = "204681gm";
  enter("204681gm", "NO_REMSG=true");
  PushMsg("一句话");
  EXPECT_FALSE(reads("一句话"));
  // The button turns the same switch back that the command has set, so messages appear again.
  tap(Tag("messages"));
  PushMsg("一句话");
  EXPECT_TRUE(reads("一句话"));
  EXPECT_FALSE(NO_CD);
  tap(Tag("no cool-down"));
  EXPECT_TRUE(NO_CD);

  enter("204681gm", "UI_GuideUI");
  EXPECT_TRUE(isOpen("GuideUI"));
  enter("204681gm", "CloseUI_GuideUI");
  EXPECT_FALSE(isOpen("GuideUI"));
}

TEST_F(TestersPanel, MakesThisATestersDevice) {
  enter("normal", "");
  EXPECT_EQ(Load_Local_Data(0, "cheatMode"), "0");
  // Capital letters matter: "Update" leaves the saved value at 0, and "update" sets it to 1 and
  // leads to an offer.
  enter("Update", "");
  EXPECT_EQ(Load_Local_Data(0, "cheatMode"), "0");
  enter("update", "");
  EXPECT_EQ(Load_Local_Data(0, "cheatMode"), "1");
  pass(0.1f);
  EXPECT_TRUE(isOpen("HotUpdate_Confirm"));
}

}  // namespace
