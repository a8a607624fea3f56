// Pages that keep the hero from his main quest while it goes on by itself, but that nobody reads. They close after a countdown, which
// any touch ends: soon if the quest itself has opened them, else after a long time.
#include <vector>

#include "base/covered.h"
#include "base/per_login.h"
#include "base/screen.h"
#include "engine/stage.h"
#include "screens/kit/closing.h"
#include "screens/world.h"
#include "state/quests.h"
#include "state/session.h"

namespace {

PerLogin<Timer> closes, watches;
PerLogin<double> touchedAt;  // run time of the last touch, or when a page began to hold up the hero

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
  constexpr double untilItIsOpen = 1;  // some pages only open after the server's answer
  *closes = after(untilItIsOpen, [] {
    if (MissionInfo->goesOnByItself) closeSoon();
  });
});

const Listening entered = worldEntered.listen([] {
  *touchedAt = runTime();
  static const bool isWatched = (watchTouches(G_UILayer(),
                                              [](const Touch&) {
                                                *touchedAt = runTime();
                                                *closes = {};
                                              }),
                                 true);
  static_cast<void>(isWatched);
  *watches = every(1, [] {
    constexpr double readsNoLonger = 120;
    if (!*isHeldByPage || focused()) *touchedAt = runTime();
    else if (runTime() > *touchedAt + readsNoLonger && !closes->running()) closeSoon();
  });
});

}  // namespace
