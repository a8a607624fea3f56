// Actions that stand as text in data tables: a call by name, like FunctionOpen.OpenPanelByFunctionId(44) or
// PushUI(UI_shopMain(5)). Only what text_actions.cpp lists can be called; of any other text the player hears that the
// feature isn't open yet, and the log says why.
#pragma once
#include <string_view>

void runTextAction(std::string_view call);
