#include "state/demon_sword.h"

#include "base/messages.h"
#include "base/per_login.h"
#include "proto/events.pb.h"

namespace {

PerLogin<bool> claimed;
const On<events::DemonSwordTrial> told{[](const events::DemonSwordTrial& told) { g_SetIsGetSwordAward(told.claimed()); }};

}  // namespace

bool g_GetIsGetSwordAward() { return *claimed; }
void g_SetIsGetSwordAward(bool now) { *claimed = now; }
