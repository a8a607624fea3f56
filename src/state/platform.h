// Which of the operator's platforms the hero plays on. The statistics service keeps a ranking for each.
#pragma once
#include "base/per_login.h"

inline PerLogin<int> heroPlatform;  // told with the hero
