// The wardrobe: the looks that the hero has collected, and the ones that he shows.
#pragma once
#include "engine/ref.h"

NodeRef UI_heroTitle();
void showWardrobeLook(int category, int index);  // selects a look in the open wardrobe

// Shows the bonuses for collecting the looks of a suit. `itemId` is the item of any look of the suit.
NodeRef UI_HeroTitleTips(int itemId);
// Gives a fashion (`type` 3) or a divine weapon (5) the look of a piece of equipment.
NodeRef UI_HeroTitle_ChangeAni(int type, int itemId);
