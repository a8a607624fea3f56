/*
 * Keeps the elite tokens and today's draws as the server tells them, passes on each drawn prize,
 * and sends the request to draw.
 */
#include "state/elite_bounty.h"

#include "base/messages.h"
#include "proto/festivals.pb.h"

namespace {

const OnRecord<festivals::EliteState> eliteTold{[](const festivals::EliteState& told) {
  *eliteBounty = {told.curtokennum(), told.daydrawtimes()};
  eliteBountyChanged();
}};
const On<festivals::EliteDrawn> drawn{[](const festivals::EliteDrawn& told) { eliteDrawn(told.prize()); }};

}  // namespace

Sent send_msg_28_136() { return send(festivals::DrawElite()); }
