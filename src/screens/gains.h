// How the player comes by what he lacks.
#pragma once
#include <vector>

#include "base/tables.h"
#include "engine/ref.h"

// Takes him to a feature where an item can be had: to its screen, or to the NPC who offers it.
void G_OpenNodeByFunID(int functionId);

// The ways to a resource that a quest asks for; type 1 is experience. The list's left edge stands at x.
NodeRef UI_ResourceTips(int type, float x);
void CloseUI_ResourceTips();

// The experience that the hero's hunts have gathered, to claim once, twice or three times.
NodeRef UI_BeadsEXP();

// Asks how many of these goods of the mall he buys, or tells why he can't.
void buyAtOnce(int goodsId);
void askToRecharge();  // tells that his ingots are short, and offers to get more

// The features that bring him experience now, the best first: rows of the table shenjituijian.
std::vector<TableRow> waysToExperience();
