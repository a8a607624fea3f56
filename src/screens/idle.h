// What the hero gains without playing.
#pragma once
#include "base/screen_stack.h"

NodeRef UI_JiuLongBi(bool isWall);  // the wall of nine dragons, or the spirit tree

NodeRef UI_MakeWine_Main();  // brewing
void CloseUI_MakeWine_Main();
