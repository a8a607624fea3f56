// What the faces offer before its screen is built.
#include "base/screen_stack.h"
#include "screens/dialogs.h"
#include "screens/hud.h"
#include "screens/start.h"

NodeRef UI_PrivacyPolicy() { return {}; }
NodeRef UI_AgeAppropTips() { return {}; }
NodeRef UI_ShowNotice() { return {}; }

NodeRef UI_CommonTipBox3(const std::string&, Notice) { return {}; }

NodeRef UI_MainUI_2() { return {}; }
NodeRef UI_MainUI_4() { return {}; }
