// The hero's weapon leaves an after-image wherever he walks and strikes, if he has earned and wants it.
#pragma once
#include "base/event.h"
#include "base/per_login.h"

inline PerLogin<bool> weaponAfterImage;
inline Event<> afterImageChanged;
