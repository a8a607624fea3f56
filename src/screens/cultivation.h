// Features that make the hero stronger level by level.
#pragma once
#include "engine/ref.h"

NodeRef UI_GovernmentGetRich(int row);  // celebrates the official rank that the hero has just reached

// These pages have no row in the table of functions, so they open at any level. The menu that offers them decides when they
// appear.
NodeRef UI_xinfa_Main();  // the heart method
NodeRef UI_WingMain();
NodeRef UI_SevenSoul_Main();
NodeRef UI_SoulCircle();
