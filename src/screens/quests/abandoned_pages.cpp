// A page that the main quest has opened by itself keeps the hero from going on, but perhaps nobody reads it. It closes after a
// countdown, which any touch ends. What the player has opened stays open.
#include <vector>

#include "base/covered.h"
#include "base/per_login.h"
#include "base/screen.h"
#include "engine/stage.h"
#include "screens/kit/closing.h"
#include "screens/world.h"
#include "state/quests.h"

namespace {

PerLogin<Timer> closes;

void closeSoon() {
  std::vector<SlotBase*> pages;
  NodeRef uppermost;
  for (const Held<Node>& window : G_UILayer().children())
    for (SlotBase* screen : screens())
      if (screen->root() == window && window->z() <= 0 && coversWorld(*window) && !isChoiceHowToRevive(*screen)) {
        pages.push_back(screen);
        uppermost = window;
      }
  if (!pages.empty())
    *closes = closeAfter(14, uppermost, [pages] {
      for (SlotBase* page : pages) page->close();
    });
}

const Listening opens = pageOpensByItself.listen([] {
  static const bool isWatched = (watchTouches(G_UILayer(), [](const Touch&) { *closes = {}; }), true);
  static_cast<void>(isWatched);
  constexpr double untilItIsOpen = 1;  // some pages only open after the server's answer
  *closes = after(untilItIsOpen, [] {
    if (MissionInfo->goesOnByItself) closeSoon();
  });
});

}  // namespace
