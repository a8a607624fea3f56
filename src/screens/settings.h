// The player's choices for this device.
#pragma once
#include "engine/ref.h"

NodeRef UI_Seting_Main();
void UpdateUI_Seting_AutoDrug();  // another potion has been chosen
