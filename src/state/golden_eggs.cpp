/*
 * Rebuilds the state of the golden eggs from each full message, passes on the prize of a smashed
 * egg, and sends the two requests.
 */
#include "state/golden_eggs.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/draws.pb.h"

namespace {

const On<draws::Eggs> eggsTold{[](const draws::Eggs& told) {
  GoldenEggs& eggs = *goldenEggs;
  eggs = {};
  for (const auto& tier : told.tiers()) {
    if (!mydb_egg_tbl.has(tier.index())) continue;
    const int eggCount = std::max<int>(mydb_egg_tbl[tier.index()]["总蛋数"], 0);
    // The server counts places from 0 and tells -1 for none. Of five eggs, -1 becomes 0, 2 becomes
    // 3, and 9 is limited to 5.
    const int smashed = 1 + std::clamp(tier.openindex(), -1, eggCount - 1);
    eggs.tiers[tier.index()] = {smashed, {tier.item(), tier.itemnum()}};
    // The highest tier with a smashed egg counts, whatever the order in the message. The tier
    // after it becomes current, but no higher than the last.
    if (smashed) eggs.current = std::max(eggs.current, tier.index());
  }
  eggs.current = std::min(eggs.current + 1, static_cast<int>(mydb_egg_tbl.size()));
  goldenEggsTold();
}};
const On<draws::EggSmashed> smashed{
    [](const draws::EggSmashed& told) { eggSmashed({told.prize().itemid(), told.prize().itemcount()}); }};

}  // namespace

Sent send_msg_2_124(int tier, int place) {
  draws::SmashEgg request;
  request.set_tier(tier);
  request.set_place(place);
  return send(request);
}
void send_msg_2_126(int tier) {
  draws::ClaimEgg request;
  request.set_tier(tier);
  send(request);
}
