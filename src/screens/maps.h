// Finding the way.
#pragma once
#include "engine/ref.h"

NodeRef UI_WorldMap();  // the map that the hero is on, with all that he can go to
