// The energy that opens the altars of the dragon ridge.
#pragma once
#include "base/event.h"

inline Event<int> addsRidgeEnergy;  // raised by other features of the ridge
