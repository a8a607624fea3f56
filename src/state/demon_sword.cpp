/*
 * Remembers whether the reward was claimed, and announces the change from unclaimed to claimed if
 * the hero is on a map. The server's message uses the same setter as other callers.
 */
#include "state/demon_sword.h"

#include <utility>

#include "base/messages.h"
#include "base/per_login.h"
#include "proto/events.pb.h"
#include "world/map.h"

namespace {

PerLogin<bool> claimed;
const On<events::DemonSwordTrial> told{[](const events::DemonSwordTrial& told) { g_SetIsGetSwordAward(told.claimed()); }};

}  // namespace

bool g_GetIsGetSwordAward() { return *claimed; }
void g_SetIsGetSwordAward(bool now) {
  // The new state is stored before the event, so listeners that ask for it already get true.
  const bool before = std::exchange(*claimed, now);
  if (now && !before && Map_GetNowMapData().MapID) demonSwordWon();  // not if this only tells of an earlier win
}
