// The pages of growing features show how much fight power the feature gives. In the practice world, the hero's fight power has to
// contain it.
#include "tour.h"

namespace {

struct GrowthPages : Tour {
  // Reads the first run of digits, so "+1200" gives 1200, and returns 0 if there are none.
  static std::int64_t powerOn(const Label& label) {
    const std::size_t first = label.text().find_first_of("0123456789");
    return first == std::string::npos ? 0 : std::stoll(label.text().substr(first));
  }
  void takeStep(const SlotBase& page) {
    constexpr int yes[] = {37140, 8358};
    const NodeRef power = page.root()->find("power"), act = page.root()->find("act");
    const auto* const label = dynamic_cast<const Label*>(power.get());
    if (!label || !act || label->text().find('+') == std::string::npos) return;
    const std::int64_t before = powerOn(*label), fighting = PlayerPool.getHero()->nFighting;
    act->tap();
    pass(0.5f);
    for (const int button : yes)
      if (shows(button)) tap(button);
    pass(0.5f);
    // `label` is a bare pointer to the node that `power` watches, so it must not be read again
    // once the tap has removed that node.
    if (!page || !power) return;
    ++steps;
    // Compares the rises, not the totals: if the label goes from +100 to +130, the hero has to
    // gain 30, give or take 1.
    EXPECT_NEAR(PlayerPool.getHero()->nFighting - fighting, powerOn(*label) - before, 1) << page.name();
  }
  int steps = 0;
};

TEST_F(GrowthPages, TellWhatTheHeroHasOfThem) {
  enterPracticeWorld();
  for (SlotBase* const page : screens()) {
    if (*page || page->name() == "CkeckAgain" || page->name() == "Login") continue;
    PushUI(page->openSample());
    pass(0.1f);
    if (*page) takeStep(*page);
    closeAll();
  }
  // Unsuitable pages are skipped silently, so this keeps the test from passing without
  // comparisons.
  EXPECT_GT(steps, 15);
  problems.clear();
}

}  // namespace
