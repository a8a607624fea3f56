#include "screens/quests/daily_shortcuts.h"

#include "base/function_gate.h"
#include "base/screen.h"
#include "engine/log.h"
#include "screens/events.h"
#include "screens/quests.h"
#include "screens/shop.h"
#include "screens/world.h"
#include "state/bosses.h"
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
  int function = 0;
  void (*go)() = nullptr;
  std::optional<int> page = {};
};
constexpr Shortcut shortcuts[] = {
    {14},  // story dungeon
    {16},  // long streaks
    {0, [] { send_msg_2_11({.kind = personalBoss}); }},
    {6},                                             // arena
    {15},                                            // treasure of other players
    {13},                                            // new attributes for equipment
    {8},                                             // guild: donations
    {8},                                             // guild: pavilion
    {0, goHunting},                                  // any monsters
    {},                                              // elite monsters, which have no fixed place
    {0, [] { openChest(1); }},                       // bronze
    {0, [] { openChest(2); }},                       // silver
    {0, [] { openChest(3); }},                       // gold
    {0, [] { openChest(4); }},                       // diamond
    {27},                                            // bosses of the suits
    {25},                                            // gold from the wall
    {32},                                            // gold from the tree
    {38},                                            // boss of the city
    {0, [] { g_ActivityOpenPanel(OA_WorldBoss); }},  // world boss
    {45},                                            // the smith's guard
    {7},                                             // tower
    {24},                                            // decomposition
    {43},                                            // treasure hunt
    {53},                                            // dungeons: experience
    {52},                                            // fight soul
    {49},                                            // inner power
    {55},                                            // homage
    {54},                                            // runaway gold
    {38, nullptr, 4},                                // boss of the illusion realm
    {8},                                             // guild: warehouse
    {35},                                            // goods for sale: the stalls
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
