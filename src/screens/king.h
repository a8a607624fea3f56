// The king's equipment, and what makes it stronger.
#pragma once
#include "engine/ref.h"

NodeRef UI_RoleKingCast(int slot = 0);  // unlocks and casts the slots in which it is worn
NodeRef UI_KingCastPreview();           // what casting a piece would bring and cost
NodeRef UI_GhostSuitExp_Exchange();     // sells for the experience of god suits
