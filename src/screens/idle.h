// Features that give the hero something while the player is away.
#pragma once
#include "base/screen_stack.h"

NodeRef UI_JiuLongBi(bool isWall);  // the wall of nine dragons (true) or the spirit tree (false)
NodeRef openGenerators();           // whichever of them the red dot is about

NodeRef UI_MakeWine_Main();  // brewing
void CloseUI_MakeWine_Main();
