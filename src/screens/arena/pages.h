// The pages of the cross-server hub, 1022 by 552. The hub places, shows and hides them, and closes them when it closes.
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

// These open the hub on one of its pages. `./run --picture` uses them to draw the page.
NodeRef openArenaPage(int page);
NodeRef openVilla();

NodeRef UI_OneVOne_SeasonReward(int tier);  // the rewards of a season that ends in this tier
NodeRef UI_OneVOne_Buy();                   // buys more attempts for today
