// The player's settings.
#pragma once
#include "engine/ref.h"

NodeRef UI_Seting_Main();
void applyChoices();              // puts what the player has chosen on this device to use, such as silence
void UpdateUI_Seting_AutoDrug();  // shows the potion that has just been chosen
