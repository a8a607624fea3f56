// The hero's looks: what he has collected, and which of it he shows.
#pragma once
#include "engine/ref.h"

NodeRef UI_heroTitle();
void showWardrobeLook(int category, int index);  // in the open wardrobe

// What the looks of a suit bring together; the look's item names it.
NodeRef UI_HeroTitleTips(int itemId);
// Lets a fashion (3) or a divine weapon (5) look like a piece of equipment.
NodeRef UI_HeroTitle_ChangeAni(int type, int itemId);
