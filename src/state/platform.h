// Which of the operator's platforms the hero plays on. The statistics service keeps a ranking for each.
#pragma once
#include "base/per_login.h"

inline PerLogin<int> heroPlatform;  // comes with the hero's record
