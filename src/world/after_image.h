// Whether the hero leaves after-images behind while he walks and fights. The player can switch them on once they are earned.
#pragma once
#include "base/event.h"
#include "base/per_login.h"

inline PerLogin<bool> weaponAfterImage;
inline Event<> afterImageChanged;
