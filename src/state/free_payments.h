// The practice world takes no real money, and tells the player so. An operator's servers never raise this event.
#pragma once
#include <string>

#include "base/event.h"

inline Event<std::string> paymentWasFree;  // explains a new player's first payment; the text for a window
