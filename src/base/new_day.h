// Tells open pages that a new day has begun in the operator's time zone. Pages that show something about the present day then
// draw it anew, or ask the server again.
#pragma once
#include "base/event.h"

inline Event<> dayBegan;  // today() (base/calendar.h) already returns the new day
