// An icon beside the hero's name says that he has achieved something, if he wants it to.
#pragma once
#include "base/per_login.h"

inline PerLogin<bool> bearsFameIcon;
