// For the practice world: a request has been carried out, and Done follows. What is told now still belongs to it.
#pragma once
#include "base/event.h"

inline Event<> requestServed;
