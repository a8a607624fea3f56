// Opens every screen over the game, taps everything that can be tapped, and closes it again. This is also done with an operator's
// tables, which differ from ours.
#include "operators_tables.h"
#include "tour.h"

namespace {

constexpr int shares = 8;  // parts that run in parallel

using Share = std::tuple<Tables, int>;

class EveryScreen : OperatorsTables, public Tour, public testing::WithParamInterface<Share> {
 protected:
  EveryScreen() : OperatorsTables(std::get<Tables>(GetParam())) {}

  // If the first tap has asked for something that the player can only have once, taps again before the answer can arrive.
  void tapTwice(Node& button) {
    const NodeRef alive(button);
    const int before = Server::requests();
    button.tap();
    const int once = Server::requests();
    if (once == before || !alive || !alive->onScreen()) return;
    alive->tap();
    EXPECT_EQ(Server::requests(), once) << "the second tap costs him something too";
  }

  // Counts the open windows, except a message that disappears by itself, and the search for a match, which may begin at any time.
  static auto openRoots() {
    return std::ranges::count_if(G_UILayer().children(),
                                 [](const auto& root) { return root->name != "战斗力飘字" && root->name != "跨服1v1匹配"; });
  }
};

TEST_P(EveryScreen, OpensTakesEveryTapAndLeavesNothingBehind) {
  const auto& all = screens();
  for (std::size_t number = std::get<int>(GetParam()); number < all.size(); number += shares) {
    SlotBase* screen = all[number];
    SCOPED_TRACE(screen->name());
    backIntoTheGame();
    const auto before = openRoots();
    PushUI(screen->openSample());
    const bool isHud = isOfHud(*screen);
    if (!isHud) {
      const bool needsNothing = std::get<Tables>(GetParam()) == Tables::shipped;
      EXPECT_TRUE(*screen || !needsNothing) << "can't be opened";
      if (!*screen) continue;
      pass(0.2f);
      screen->update();
    }

    std::vector<NodeRef> buttons;
    collect(*screen->root(), buttons);
    for (std::size_t i = 0; i < buttons.size(); ++i) {
      if (!*screen) {  // the last button has closed the screen
        backIntoTheGame();
        PushUI(screen->openSample());
        pass(0.05f);
        std::vector<NodeRef> again;
        collect(*screen->root(), again);
        if (again.size() != buttons.size()) break;
        buttons = std::move(again);
      }
      if (buttons[i]->onScreen()) tapTwice(*buttons[i]);  // an earlier tap may have removed the row
      pass(0.05f);
      closeOthers(*screen);
    }

    const NodeRef root = screen->root();
    halt();  // the hero may be on his way to an NPC
    closeAll();
    if (!isHud) {
      EXPECT_FALSE(*screen);
      EXPECT_FALSE(root);
      EXPECT_LE(openRoots(), before) << G_UILayer().children().back()->name;
    }
    EXPECT_THAT(problems, testing::IsEmpty());
    problems.clear();
  }
}

std::string nameOf(const testing::TestParamInfo<Share>& share) {
  constexpr const char* names[] = {"Shipped", "Rich", "Poor"};
  return names[static_cast<int>(std::get<Tables>(share.param))] + std::to_string(std::get<int>(share.param));
}
INSTANTIATE_TEST_SUITE_P(Tables, EveryScreen,
                         testing::Combine(testing::Values(Tables::shipped, Tables::rich, Tables::poor),
                                          testing::Range(0, shares)),
                         nameOf);

}  // namespace
