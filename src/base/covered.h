// What belongs to the world stands aside while a page, menu or dialog is open in its place.
#pragma once
#include "engine/geometry.h"

bool isCovered(const Rect& place);  // on the screen
