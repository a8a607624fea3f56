// For the practice world: comes when a request has been carried out, just before Done. Messages sent now still bear its number.
#pragma once
#include "base/event.h"

inline Event<> requestServed;
