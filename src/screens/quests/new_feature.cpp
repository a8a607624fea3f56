// Opens the screen of a new feature when the hero has completed the quest for the level that unlocks it.
#include "base/covered.h"
#include "base/per_login.h"
#include "engine/timer.h"
#include "state/function_gate.h"
#include "state/quests.h"

namespace {

void showWhatBegins(FunctionId function) {
  if (isWorldCovered()) return;   // the player is reading something else
  *readsUntil = runTime() + 1.1;  // the next NPC speaks after this; some screens only open after the server's answer
  pageOpensByItself();
  FunctionOpen.OpenPanelByFunctionId(function);
}
PerLogin<Timer> soon;
const Listening begins = questAdvanced.listen([](int quest, QUESTSTATUS status) {
  constexpr double untilAllIsTold = 0.1;
  const QuestRecord* record = MissionInfo->GetDataByMissionID(quest);
  if (!record || record->Data.empty() || status != QUESTFINISH || questTargetType(quest) != reachLevel) return;
  const FunctionId function{record->Data.front().nTarID};
  if (!function) return;  // the quest opens no feature
  *readsUntil = runTime() + 2 * untilAllIsTold;
  *soon = after(untilAllIsTold, [function] { showWhatBegins(function); });
});

}  // namespace
