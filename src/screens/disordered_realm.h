// The disordered realm, which the hero clears floor by floor during a season.
#pragma once
#include "engine/ref.h"

NodeRef UI_PeakFB_Main();
NodeRef UI_PeakFB_Reward();  // says that the season's rewards come by mail
