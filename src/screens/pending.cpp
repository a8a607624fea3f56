// What the faces offer before its screen is built.
#include "base/function_gate.h"
#include "screens/dialogs.h"
#include "screens/dragon_ridge.h"
#include "screens/hud.h"
#include "screens/items.h"
#include "screens/quests.h"
#include "screens/shop.h"
#include "screens/start.h"
#include "state/activities.h"

NodeRef UI_PrivacyPolicy() { return {}; }
NodeRef UI_AgeAppropTips() { return {}; }
NodeRef UI_ShowNotice() { return {}; }

NodeRef UI_BagItem_GainAll(int) { return {}; }
NodeRef UI_BagItem_GainAllBysItem(const ItemRecord&) { return {}; }
void CloseUI_BagItem_GainAll() {}
int g_getNowSelectItemId() { return 0; }
NodeRef UI_QuickPurchase(int) { return tellNotAvailable(), NodeRef(); }
NodeRef UI_baseEquipMain(int) { return {}; }
NodeRef UI_equipMain(const ItemRecord&) { return {}; }
NodeRef UI_MainUI_2() { return {}; }
NodeRef UI_MainUI_4() { return {}; }
bool g_getNowNodeMode() { return false; }

bool g_getOpenActivityByType(ActivityMenu, int) { return false; }
bool checkNextActicityIsGCZ() { return false; }
bool g_getDailyMissitionState() { return true; }
bool g_ShieldFunc_MoLongLing() { return false; }
bool g_BackNormalCity_ClickMoLongFuncIcon() { return false; }

NodeRef UI_shopMain(int) { return tellNotAvailable(), NodeRef(); }
NodeRef UI_payMain() { return tellNotAvailable(), NodeRef(); }
