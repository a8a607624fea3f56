// The pages of the cross-server hub, 1022 by 552. The hub places them, shows and hides them, and closes them
// with itself.
#pragma once
#include "engine/ref.h"

NodeRef UI_OneVOne_Main();
void CloseUI_OneVOne_Main();
NodeRef UI_OneVOne_Rank();
void CloseUI_OneVOne_Rank();
NodeRef UI_OneVOne_Season();
void CloseUI_OneVOne_Season();
NodeRef UI_ThreeVersus_Team();
void CloseUI_ThreeVersus_Team();
NodeRef UI_WolongVilla_Main();
void CloseUI_WolongVilla_Main();

// The hub with one of them open, for pictures.
NodeRef openArenaPage(int page);
NodeRef openVilla();

NodeRef UI_OneVOne_SeasonReward(int tier);  // what a season brings that ends in this tier
NodeRef UI_OneVOne_Buy();                   // more attempts for today
