#include "screens/quests/daily_shortcuts.h"

#include "base/screen.h"
#include "engine/log.h"
#include "screens/events.h"
#include "screens/quests.h"
#include "screens/shop.h"
#include "screens/world.h"
#include "state/bosses.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/timed_events.h"

namespace {

void openChest(int kind) {
  for (const int chest : {1001000 + kind, 1002000 + kind})
    if (PackageInfo.useOneOf(chest)) return;
  PushUI(UI_shopMain(mall));
}

// The ways to the daily tasks, by type, from 1.
struct Shortcut {
  FunctionId function = features::none;
  void (*go)() = nullptr;
  std::optional<int> page = {};
};
constexpr Shortcut shortcuts[] = {
    {features::storyDungeons},
    {features::streakDungeon},
    {features::none, [] { send_msg_2_11({.kind = personalBoss}); }},
    {features::arena},
    {features::snatching},
    {features::washing},
    {features::guild},                       // donations
    {features::guild},                       // its pavilion
    {features::none, goHunting},             // any monsters
    {},                                      // elite monsters, which have no fixed place
    {features::none, [] { openChest(1); }},  // bronze
    {features::none, [] { openChest(2); }},  // silver
    {features::none, [] { openChest(3); }},  // gold
    {features::none, [] { openChest(4); }},  // diamond
    {features::godSuits},                    // bosses of the suits
    {features::nineDragonWall},
    {features::spiritTree},
    {features::bosses},  // of the city
    {features::none, [] { g_ActivityOpenPanel(OA_WorldBoss); }},
    {features::equipmentEnvoy},
    {features::tower},
    {features::decomposition},
    {features::treasureHunt},
    {features::experienceDungeon},
    {features::fightSoulDungeon},
    {features::innerPowerDungeon},
    {features::homage},
    {features::goldenPig},
    {features::bosses, nullptr, 4},  // of the illusion realm
    {features::guild},               // its warehouse
    {features::stalls},              // goods for sale
};

}  // namespace

void OpenFunctionPanelByID(int type) {
  if (type == 0) return;  // tasks of this type have no place
  if (type < 1 || type > static_cast<int>(std::size(shortcuts))) return reportProblem("no such type of daily task: ", type);
  const auto [function, go, page] = shortcuts[type - 1];
  if (!function && !go) return;
  CloseUI_DailyMission();
  if (go) go();
  else FunctionOpen.OpenPanelByFunctionId(function, page);
}
