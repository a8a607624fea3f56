// The king's equipment and god suits, and pages that make them stronger.
#pragma once
#include "engine/ref.h"

// Unlocks and casts the slots of the king's equipment; -1: opens on the slot that was chosen last.
NodeRef UI_RoleKingCast(int slot = -1);
NodeRef UI_KingCastPreview();  // shows what casting a piece would bring and cost
NodeRef UI_Suit_Main();        // the hero's god suits
void CloseUI_Suit_Main();
NodeRef UI_GhostSuitExp_Exchange();  // the shop that takes the experience of god suits
