// Whether an icon beside the hero's name shows his fame. The player can switch it on once the hero has earned it by achievements.
#pragma once
#include "base/per_login.h"

inline PerLogin<bool> bearsFameIcon;
