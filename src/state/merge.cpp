/*
 * Keeps the server's word on bundles and city guilds, and sends the requests for bundles. Requests
 * change nothing here; the red dot follows the bits that were told last.
 */
#include "state/merge.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/festivals.pb.h"

namespace {

const OnRecord<festivals::Bundles> bundlesTold{[](const festivals::Bundles& told) {
  *bundles = {.known = true, .buylog = told.buylog(), .daylog = told.daylog()};
  bundlesChanged();
}};

const On<festivals::SiegeGuilds> guildsTold{[](const festivals::SiegeGuilds& told) {
  // Goes through all three tiers even if fewer names come, so that a former holder doesn't remain.
  for (int tier = 0; tier < 3; ++tier) {
    const std::string name = tier < told.names_size() ? asc2utf(told.names(tier)) : "";
    (*siegeGuilds)[tier] = name == "0" ? "" : name;
  }
  siegeGuildsChanged();
}};

}  // namespace

bool g_GetRedDot_CostEffect() {
  // Starts at 1, since bit 0 belongs to the bonus, which is checked last.
  for (int id = 1; id <= BundleRecord::last; ++id)
    if (bundles->bought(id) && !bundles->claimedToday(id)) return true;
  return bundles->canClaimBonus();
}

void send_msg_2_140() { send(festivals::QueryBundles()); }
void send_msg_2_141(int id) {
  festivals::BuyBundle request;
  request.set_id(id);
  send(request);
}
void send_msg_2_142(int id) {
  festivals::ClaimBundle request;
  request.set_id(id);
  send(request);
}
