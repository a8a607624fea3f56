#include "state/user_config.h"

#include <utility>

#include "base/messages.h"
#include "proto/logic.pb.h"
#include "state/per_sign_in.h"

namespace {

PerLogin<std::uint32_t> wanted;  // including changes that the server hasn't confirmed yet

const On<logic::UserConfig> told{[](const logic::UserConfig& told) {
  *Set_UserConfig = *wanted = told.config();
  userConfigChanged();
}};
PerSignIn<bool> settingsKnown;
const OnRecord<logic::Settings> settingsTold{[](const logic::Settings& told) {
  *Set_Config = {told.dweffectconfig(), told.dwparam1()};
  // Automatic claims cost something. Those of an earlier sign-in are switched off, so that nothing is spent unnoticed.
  if (!std::exchange(*settingsKnown, true) && g_GetdwEffectConfig_Bit(claimsRings))
    changeSettings({Set_Config->dwEffectConfig & ~(std::uint64_t{1} << claimsRings), Set_Config->dwParam1 & ~15u});
}};

}  // namespace

void switchConfig(UserConfigIndex index, bool on) {
  const std::uint32_t bit = 1u << index;
  *wanted = on ? *wanted | bit : *wanted & ~bit;
  logic::ChangeUserConfig change;
  change.set_config(*wanted);
  send(change);
}

void changeSettings(const SettingsRecord& chosen) {
  *Set_Config = chosen;
  logic::ChangeSettings change;
  change.set_dweffectconfig(chosen.dwEffectConfig);
  change.set_dwparam1(chosen.dwParam1);
  send(change);
}
