#include "state/day_packs.h"

#include "base/messages.h"
#include "proto/activities.pb.h"

static const On<activities::DayPacks> told{[](const activities::DayPacks& packs) {
  *LimitTreasureInfo = {.dayindex = packs.dayindex(), .prizetype = packs.prizetype()};
  for (const auto& tier : packs.infos()) LimitTreasureInfo->infos[tier.rank()] = {tier.buynum(), tier.gotnum()};
  dayPacksChanged();
}};

void send_msg_28_125(int tier) {
  activities::DayPackClaim claim;
  claim.set_rank(tier);
  send(claim);
}
