// Maps on which the player chooses where the hero goes.
#pragma once
#include "engine/ref.h"

NodeRef UI_InsideWorldMap();  // the regions of the world
NodeRef UI_WorldMap();        // the map on which the hero is, with a list of places and NPCs
NodeRef UI_SoulCircle_Map();  // the maps with soul beasts
