// Maps that only the players who have recharged most can enter.
#pragma once
#include "engine/ref.h"

NodeRef UI_RechargeMap();       // shows which player holds which map, and lets the hero enter
NodeRef UI_RechargeMap_Boss();  // the bosses of the map on which the hero is, and when they return
