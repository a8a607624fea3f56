// Treasures, cards and god weapons, on the pages of one hub.
#pragma once
#include <functional>

#include "engine/ref.h"

enum class GodWeaponTab { atlas = 1, bonds, gilding, refining, cards, cells };
NodeRef UI_MagicWeaponMain(GodWeaponTab tab = GodWeaponTab::atlas);
void CloseUI_MagicWeaponMain();

// How one of its pages is opened for a picture.
std::function<NodeRef()> inGodWeaponHub(GodWeaponTab);
