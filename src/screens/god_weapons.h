// The hub of god weapons, with pages for treasures, cards and god weapons.
#pragma once
#include <functional>

#include "engine/ref.h"

enum class GodWeaponTab { atlas = 1, bonds, gilding, refining, cards, cells };
NodeRef UI_MagicWeaponMain(GodWeaponTab tab = GodWeaponTab::atlas);
void CloseUI_MagicWeaponMain();

// Returns a function that opens the hub on this page. `./run --picture` uses it to draw the page.
std::function<NodeRef()> inGodWeaponHub(GodWeaponTab);
