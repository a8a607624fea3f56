// Where the player can get items, experience and ingots that he lacks.
#pragma once
#include <vector>

#include "base/tables.h"
#include "engine/ref.h"
#include "state/features.h"

// Leads to a feature that gives an item: opens its screen, or sends the hero to the NPC who offers it.
void G_OpenNodeByFunID(FunctionId);

// Lists the features that give a resource which a quest asks for; type 1 is experience. `x` is the left edge of the list.
NodeRef UI_ResourceTips(int type, float x);
void CloseUI_ResourceTips();

// Lets the player claim the experience that was stored while the hero hunted: once, twice or three times the amount.
NodeRef UI_BeadsEXP();

// Returns the features that give the hero experience now, the best first. They are rows of the table shenjituijian.
std::vector<TableRow> waysToExperience();
