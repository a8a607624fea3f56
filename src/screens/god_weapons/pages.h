// The pages of the hub. The hub opens each one when its tab is first chosen, shows and hides it, and closes all of them when it
// closes.
#pragma once
#include "engine/ref.h"

NodeRef UI_OstrelCard();
void CloseUI_OstrelCard();
NodeRef UI_InsideMagicJiban();
void CloseUI_InsideMagicJiban();
NodeRef UI_GoldWeapon();
void CloseUI_GoldWeapon();
NodeRef UI_InsideMagicTresuer();
void CloseUI_InsideMagicTresuer();
NodeRef UI_InsideMagicExtract();
void CloseUI_InsideMagicExtract();
