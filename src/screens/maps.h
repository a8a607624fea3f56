// Finding the way.
#pragma once
#include "engine/ref.h"

NodeRef UI_InsideWorldMap();  // all regions, and a way to each
NodeRef UI_WorldMap();  // the map that the hero is on, with all that he can go to
NodeRef UI_SoulCircle_Map();  // where soul beasts live
