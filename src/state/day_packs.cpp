/*
 * Keeps the record of today's packs as the server tells it, and sends claims. Each message starts
 * a new record, so tiers that it leaves out disappear. Sending a claim doesn't change the counts.
 */
#include "state/day_packs.h"

#include "base/messages.h"
#include "proto/activities.pb.h"
#include "state/amounts.h"

static const On<activities::DayPacks> told{[](const activities::DayPacks& packs) {
  *LimitTreasureInfo = {.dayindex = packs.dayindex(), .prizetype = packs.prizetype()};
  for (const auto& tier : packs.infos()) LimitTreasureInfo->infos[tier.rank()] = {countOf(tier.buynum()), countOf(tier.gotnum())};
  dayPacksChanged();
}};

void send_msg_28_125(int tier) {
  activities::DayPackClaim claim;
  claim.set_rank(tier);
  send(claim);
}
