// Maps for those who have recharged most.
#pragma once
#include "engine/ref.h"

NodeRef UI_RechargeMap();       // who holds which, and the way in
NodeRef UI_RechargeMap_Boss();  // the bosses of the hero's map, and when they are there
