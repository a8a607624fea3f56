// What the faces offer before its screen is built.
#include "base/function_gate.h"
#include "base/screen_stack.h"
#include "screens/activities.h"
#include "screens/dialogs.h"
#include "screens/dragon_ridge.h"
#include "screens/guide.h"
#include "screens/hud.h"
#include "screens/items.h"
#include "screens/quests.h"
#include "screens/role.h"
#include "screens/shop.h"
#include "screens/start.h"
#include "state/activities.h"
#include "state/items.h"

bool g_getNowNodeMode() { return false; }

bool g_ShieldFunc_MoLongLing() { return false; }
bool g_BackNormalCity_ClickMoLongFuncIcon() { return false; }

void PlayGuide(int, bool) {}
NodeRef UI_MoLongLing_Loading(bool) {
  tellNotAvailable();
  return {};
}
NodeRef UI_MoLongLing_FuBenCell(int) { return {}; }
void CloseUI_MoLongLing_FuBenCell() {}
NodeRef UI_MoLongLing_MissionReward(const Role&) {
  tellNotAvailable();
  return {};
}
NodeRef UI_activityShow() {
  tellNotAvailable();
  return {};
}
