// What king's breakthrough sells for its points. Without an activity that does there is nothing on offer.
#pragma once
#include "engine/ref.h"

NodeRef UI_Activity_KingBreak_Exchange();
void CloseUI_Activity_KingBreak_Exchange();
