// The pages of the hub. It opens each when its tab is first chosen, shows and hides it, and closes all of them
// with itself.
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
