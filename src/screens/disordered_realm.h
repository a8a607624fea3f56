// The disordered realm, cleared floor by floor in a season.
#pragma once
#include "engine/ref.h"

NodeRef UI_PeakFB_Main();
NodeRef UI_PeakFB_Reward();  // how the season's rewards come
