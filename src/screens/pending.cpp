// What the faces offer before its screen is built.
#include "base/function_gate.h"
#include "screens/activities.h"
#include "screens/dragon_ridge.h"
#include "screens/guide.h"
#include "screens/hud.h"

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
NodeRef UI_AcrossServer_Project() {
  tellNotAvailable();
  return {};
}
void CloseUI_AcrossServer_Project() {}
NodeRef UI_activityShow() {
  tellNotAvailable();
  return {};
}
