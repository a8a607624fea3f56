// Manages the layers of the atlas. When all are full, the one whose pictures haven't been drawn for the longest time is emptied.
#pragma once
#include "engine/atlas.h"

struct DrawList;

bool isInAtlas(const AtlasPlace&);  // false if its layer has been emptied since
void atlasIsSeen(const DrawList&);
