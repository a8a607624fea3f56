// What belongs to the world stands aside while a page, menu or dialog is open in its place.
#pragma once
#include "engine/node.h"

bool isCovered(const Rect& place);  // on the screen
bool isWorldCovered();              // by what the player reads; dialogs of NPCs stand beside the hero
