// Midnight where the operator is. What a page shows of today, it draws or asks for anew.
#pragma once
#include "base/event.h"

inline Event<> dayBegan;  // a page that is open then hears of it; today() (base/calendar.h) is the new one
