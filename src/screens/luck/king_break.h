// The shop for the points of king's breakthrough. It is empty if the activity that sells the goods doesn't run.
#pragma once
#include "engine/ref.h"

NodeRef UI_Activity_KingBreak_Exchange();
void CloseUI_Activity_KingBreak_Exchange();
