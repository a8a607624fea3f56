// Opens the screen of a new feature when the hero has completed the quest for the level that unlocks it.
#include <algorithm>
#include <iterator>
#include <vector>

#include "base/covered.h"
#include "base/function_gate.h"
#include "base/per_login.h"
#include "base/screen.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "screens/world.h"
#include "state/quests.h"

namespace {

std::vector<SlotBase*> openScreens() {
  std::vector<SlotBase*> open;
  std::ranges::copy_if(screens(), std::back_inserter(open), [](const SlotBase* screen) { return bool(*screen); });
  return open;
}
// Opens a feature's screen. If quests go on automatically, the screen closes after a while, unless the player touches it.
void showWhatBegins(int function) {
  if (isWorldCovered()) return;                         // the player is reading something else
  constexpr double untilItIsOpen = 1, longEnough = 15;  // in seconds; some screens only open after the server's answer
  static Timer goesOn;
  static const bool watched = (watchTouches(G_UILayer(), [](const Touch&) { goesOn = {}; }), true);
  static_cast<void>(watched);
  *readsUntil = runTime() + untilItIsOpen + 0.1;  // the next NPC speaks after this
  const std::vector<SlotBase*> before = openScreens();
  FunctionOpen.OpenPanelByFunctionId(function);
  goesOn = after(untilItIsOpen, [before] {
    std::vector<SlotBase*> opened = openScreens();
    std::erase_if(opened, [&](SlotBase* screen) { return std::ranges::count(before, screen) || isChoiceHowToRevive(*screen); });
    if (isWorldCovered())
      goesOn = after(longEnough - untilItIsOpen, [opened] {
        if (!MissionInfo->goesOnByItself) return;
        for (SlotBase* screen : opened) screen->close();
      });
  });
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
