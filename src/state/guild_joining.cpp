/*
 * Sends the requests to found a guild or to apply to one, and passes the server's answers on as
 * events. Applying doesn't touch guildsAsked; the server's next list replaces it whole.
 */
#include "state/guild_joining.h"

#include "base/globals.h"
#include "base/messages.h"
#include "base/text.h"
#include "proto/guild.pb.h"

namespace {

const On<guild::Applied> asked{[](const guild::Applied& told) {
  guildsAsked->assign(told.clans().begin(), told.clans().end());
  guildsAskedChanged();
}};
const On<guild::MembershipDecided> decided{[](const guild::MembershipDecided& told) {
  // The message's numbers are taken as the enum's values, so MembershipDecision can't be reordered
  // alone.
  membershipDecided(static_cast<MembershipDecision>(told.decision()), asc2utf(told.szclanname()));
}};

}  // namespace

int priceOfGuild() { return globalValue(Global::goldToFoundGuild); }

Sent foundGuild(const std::string& name) {
  guild::Found request;
  request.set_szclanname(utf2asc(name));
  return send(request);
}
void applyToGuild(int id, bool withdrawn) {
  guild::Apply request;
  request.set_nclanid(id);
  request.set_withdrawn(withdrawn);
  send(request);
}
