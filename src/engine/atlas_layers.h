// What lasts in the atlas. When all of its layers are full, the one that hasn't been seen for longest is emptied and filled anew.
#pragma once
#include "engine/atlas.h"

struct DrawList;

bool isInAtlas(const AtlasPlace&);  // else what stood there has gone
void atlasIsSeen(const DrawList&);
