// Buttons beside the quest tracker on the ridge: the way home, and the times of its bosses.
#include "base/screen.h"
#include "screens/dragon_ridge.h"
#include "screens/kit/map_panel.h"
#include "state/dragon_ridge.h"
#include "state/npcs.h"
#include "state/travel.h"
#include "world/map.h"

namespace {

class MoLongLing_Out : public Page {
 public:
  MoLongLing_Out() : Page("跨服远征1") {
    showIf(Map_GetNowMapData().nSpecialMark == MapMark::dragonRidge, "bosses");
    onTap("home", [] { g_FindNPCandOpenPanel(ridgeDriver); });
    onTap("bosses", [] { send_msg_31_34().thenOpen([] { PushUI(UI_MoLongLing_BossInfo()); }); });
  }
};

Slot<MoLongLing_Out> panel;

// Not in the treasure vault, which has a panel of its own.
PanelPlace place{panel, [] { return isOnDragonRidge() && Map_GetNowMapData().nSpecialMark != MapMark::treasureVault; },
                 [] { return panel.open(); }};

}  // namespace
