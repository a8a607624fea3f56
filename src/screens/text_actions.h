// Actions that stand as text in data tables: a call by name with numbers in it, like
// FunctionOpen.OpenPanelByFunctionId(44). Only what text_actions.cpp lists can be called; any other text does
// nothing, and the log says so.
#pragma once
#include <string_view>

void runTextAction(std::string_view call);
