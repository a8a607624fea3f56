// The king's equipment, god suits, and what makes them stronger.
#pragma once
#include "engine/ref.h"

// Unlocks and casts the slots in which it is worn; -1: shows the one that was chosen last.
NodeRef UI_RoleKingCast(int slot = -1);
NodeRef UI_KingCastPreview();        // what casting a piece would bring and cost
NodeRef UI_Suit_Main();              // the hero's god suits
void CloseUI_Suit_Main();
NodeRef UI_GhostSuitExp_Exchange();  // sells for the experience of god suits
