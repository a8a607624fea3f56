// Blows that the hero doesn't deal himself: those of his poison, and of his dog.
#pragma once
#include "base/event.h"

// Who strikes which monster, and with how much of the hero's strength in percent.
inline Event<int, int, int> strikes;

int percentOf(int skill);  // that the words of this row promise
