// What the faces offer before its screen is built.
#include "base/screen_stack.h"
#include "screens/dialogs.h"
#include "screens/start.h"

NodeRef UI_SelectServer() { return {}; }
void tempPushMsg(NodeRef, std::string_view markup, Align) { PushMsg(markup); }
NodeRef UI_CreateHero() { return {}; }
NodeRef UI_PrivacyPolicy() { return {}; }
NodeRef UI_AgeAppropTips() { return {}; }
NodeRef UI_ShowNotice() { return {}; }

NodeRef UI_CommonTipBox3(const std::string&, Notice) { return {}; }
