// Runs actions that are written as text in data tables: calls like FunctionOpen.OpenPanelByFunctionId(44) or
// PushUI(UI_shopMain(5)). Only functions listed in text_actions.cpp can be called. For any other text the player reads that the
// feature isn't open yet, and the log says why.
#pragma once
#include <string_view>

void runTextAction(std::string_view call);
