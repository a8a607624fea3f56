// What the faces offer before its screen is built.
#include "base/screen_stack.h"
#include "screens/dialogs.h"
#include "screens/items.h"
#include "screens/start.h"

NodeRef UI_PrivacyPolicy() { return {}; }
NodeRef UI_AgeAppropTips() { return {}; }
NodeRef UI_ShowNotice() { return {}; }

NodeRef UI_CommonTipBox3(const std::string&, Notice) { return {}; }

NodeRef UI_BagItem_GainAll(int) { return {}; }
NodeRef UI_BagItem_GainAllBysItem(const ItemRecord&) { return {}; }
NodeRef UI_baseEquipMain(int) { return {}; }
NodeRef UI_equipMain(const ItemRecord&) { return {}; }
