// Switches for the looks of the hero. The server keeps them, a bit for each.
#pragma once
#include <cstdint>

#include "base/event.h"
#include "base/per_login.h"

enum UserConfigIndex { USERCONFIG_KINGCASTWEAPON = 20, USERCONFIG_KINGCASTCLOTH = 21 };

inline PerLogin<std::uint32_t> Set_UserConfig;
inline Event<> userConfigChanged;

inline bool isSwitchedOn(UserConfigIndex index) { return *Set_UserConfig >> index & 1; }
void switchConfig(UserConfigIndex, bool on);

// Settings for what the client does automatically. The server keeps them, too.
struct SettingsRecord {
  std::uint64_t dwEffectConfig = 0;  // a bit for each
  std::uint32_t dwParam1 = 0;        // the lowest four bits: how many times over a ring's reward is claimed
};
inline PerLogin<SettingsRecord> Set_Config;
inline constexpr int claimsRings = 34;  // the bit for claiming rings' rewards automatically
inline bool g_GetdwEffectConfig_Bit(int bit) { return Set_Config->dwEffectConfig >> bit & 1; }
void changeSettings(const SettingsRecord&);
