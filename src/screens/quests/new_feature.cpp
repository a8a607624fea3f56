// Pages that the main quest opens by itself: that of a feature which the hero's new level has opened, and the stages of the story.
// While the quest goes on automatically, they close again after a countdown, which any touch ends.
#include <algorithm>
#include <iterator>
#include <vector>

#include "base/covered.h"
#include "base/function_gate.h"
#include "base/per_login.h"
#include "base/screen.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "screens/kit/countdown.h"
#include "screens/world.h"
#include "state/quests.h"

namespace {

using Screens = std::vector<SlotBase*>;

Screens openScreens() {
  Screens open;
  std::ranges::copy_if(screens(), std::back_inserter(open), [](const SlotBase* screen) { return bool(*screen); });
  return open;
}

class ClosesByItself : public Page {
 public:
  explicit ClosesByItself(const Screens& opened) : Page("自动关闭") {
    ending = countDown(
        14,
        [this](int left) {
          write("countdown", markup(20, COLOR_RICH::Red, left) + markup(20, COLOR_RICH::White, "秒后自动关闭，点击屏幕停留"));
        },
        [this, opened] {
          for (SlotBase* screen : opened) screen->close();
          close();
        });
    every(everyFrame, [this, opened] {
      if (std::ranges::none_of(opened, [](const SlotBase* screen) { return bool(*screen); })) close();
    });
  }

 private:
  Timer ending;
};

Slot<ClosesByItself> notice{[] { return notice.open(Screens{&notice}); }};

// Lets what opens now close again.
void closeLater() {
  constexpr double untilItIsOpen = 1;  // some screens only open after the server's answer
  static Timer soon;
  static const bool watched = (watchTouches(G_UILayer(),
                                            [](const Touch&) {
                                              soon = {};
                                              notice.close();
                                            }),
                               true);
  static_cast<void>(watched);
  soon = after(untilItIsOpen, [before = openScreens()] {
    if (!MissionInfo->goesOnByItself || !isWorldCovered()) return;
    Screens opened = openScreens();
    std::erase_if(opened, [&](SlotBase* screen) { return std::ranges::count(before, screen) || isChoiceHowToRevive(*screen); });
    PushUI(notice.open(opened), 1);
  });
}
const Listening opens = pageOpensByItself.listen(closeLater);

void showWhatBegins(int function) {
  if (isWorldCovered()) return;   // the player is reading something else
  *readsUntil = runTime() + 1.1;  // the next NPC speaks after this
  pageOpensByItself();
  FunctionOpen.OpenPanelByFunctionId(function);
}
PerLogin<Timer> soon;
const Listening begins = questAdvanced.listen([](int quest, QUESTSTATUS status) {
  constexpr double untilAllIsTold = 0.1;
  const QuestRecord* record = MissionInfo->GetDataByMissionID(quest);
  if (!record || record->Data.empty() || status != QUESTFINISH || questTargetType(quest) != reachLevel) return;
  const int function = record->Data.front().nTarID;
  if (!function) return;  // the quest opens no feature
  *readsUntil = runTime() + 2 * untilAllIsTold;
  *soon = after(untilAllIsTold, [function] { showWhatBegins(function); });
});

}  // namespace
