// What a level has opened, and a quest has led the hero to, opens before him.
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
// Whoever goes on by himself isn't held up by it, unless the player has touched the screen since.
void showWhatBegins(int function) {
  if (isWorldCovered()) return;  // he reads something else
  constexpr double untilItIsOpen = 1, longEnough = 15;  // some pages wait for the server
  static Timer goesOn;
  static const bool watched = (watchTouches(G_UILayer(), [](const Touch&) { goesOn = {}; }), true);
  static_cast<void>(watched);
  *readsUntil = runTime() + untilItIsOpen + 0.1;  // before the next NPC speaks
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
  if (!function) return;  // nothing opens with it
  *readsUntil = runTime() + 2 * untilAllIsTold;
  *soon = after(untilAllIsTold, [function] { showWhatBegins(function); });
});

}  // namespace
