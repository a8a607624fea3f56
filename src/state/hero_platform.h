// The platform of the hero's account, as the server tells it with him. The statistics service knows him by it.
#pragma once
#include "base/per_login.h"

inline PerLogin<int> heroPlatform;
