// What the player has switched on and off of his own looks. The server keeps it, a bit for each.
#pragma once
#include <cstdint>

#include "base/event.h"
#include "base/per_login.h"

enum UserConfigIndex { USERCONFIG_KINGCASTWEAPON = 20, USERCONFIG_KINGCASTCLOTH = 21 };

inline PerLogin<std::uint32_t> Set_UserConfig;
inline Event<> userConfigChanged;

inline bool isSwitchedOn(UserConfigIndex index) { return *Set_UserConfig >> index & 1; }
void switchConfig(UserConfigIndex, bool on);
