// What testers see; players don't come here.
#pragma once
#include "engine/ref.h"

NodeRef UI_GMTEST();
void CloseUI_GMTEST();
