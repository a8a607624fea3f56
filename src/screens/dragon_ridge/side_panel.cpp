// Beside the quests on the ridge: the way home, and when its bosses come.
#include "base/map.h"
#include "base/screen.h"
#include "screens/dragon_ridge.h"
#include "screens/kit/map_panel.h"
#include "state/dragon_ridge.h"
#include "state/npcs.h"
#include "state/travel.h"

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

// The vault has a panel of its own, and on the blood road no boss of the realm matters.
PanelPlace place{panel, [] { return isOnDragonRidge() && Map_GetNowMapData().nSpecialMark != MapMark::treasureVault; },
                 [] { return panel.open(); }};

}  // namespace
