// Where the hero makes himself stronger.
#pragma once
#include "engine/ref.h"

NodeRef UI_GovernmentGetRich(int row);  // he has risen to this row of the table of ranks

// These wait for no function to open; whoever offers them decides when.
NodeRef UI_xinfa_Main();  // the heart method
NodeRef UI_WingMain();
NodeRef UI_SevenSoul_Main();
NodeRef UI_SoulCircle();
