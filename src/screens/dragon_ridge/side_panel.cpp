// Beside the quests on the ridge: the way home, and when its bosses come.
#include "base/map.h"
#include "base/screen.h"
#include "base/world.h"
#include "screens/kit/map_panel.h"
#include "state/dragon_ridge.h"
#include "state/npcs.h"
#include "state/travel.h"

namespace {

class MoLongLing_Out : public Page {
 public:
  MoLongLing_Out() : Page("跨服远征1") {
    onTap("home", [] { g_FindNPCandOpenPanel(ridgeDriver); });
    onTap("bosses", send_msg_31_34);
  }
};

Slot<MoLongLing_Out> panel;

// The vault has a panel of its own, and on the blood road no boss of the realm matters.
const Listening moved = mapEntered.listen([] {
  const int mark = Map_GetNowMapData().nSpecialMark;
  if (!isOnDragonRidge() || mark == treasureVault) return panel.close();
  showMapPanel(panel.open());
  panel->showIf(mark == dragonRidge, "bosses");
});

}  // namespace
