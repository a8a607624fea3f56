// Screens for testers. Players can't open them.
#pragma once
#include "engine/ref.h"

NodeRef UI_GMTEST();
void CloseUI_GMTEST();
