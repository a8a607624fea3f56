// Behind each red dot in the HUD there is something to do.
#include "promises.h"
#include "screens/hud/top_icons.h"

namespace {

bool isLit(const TopIcon& icon) {
  const NodeRef node = icon.dot ? G_HudLayer().find(icon.tag) : NodeRef();
  const NodeRef dot = node && node->visible() ? node->find(icon.dot) : NodeRef();
  return dot && dot->visible();
}

TEST_F(Promises, OfTheHudLeadToSomethingToDo) {
  enterPracticeWorld();
  pass(4);
  int lit = 0;
  for (const TopIcon& icon : topIcons()) {
    backIntoTheGame();
    if (!isLit(icon)) continue;
    ++lit;
    EXPECT_TRUE(leadsOn([&icon] { tapped(icon); })) << icon.name;
  }
  EXPECT_GT(lit, 20);
  problems.clear();
}

}  // namespace
