/*
 * Merges the server's wardrobe messages into WardrobeInfo and works out from the tables which
 * tiers and suit bonuses looks can reach. A message adds or overwrites entries but removes none.
 * Listeners hear first that the wardrobe changed, then of the looks whose tier rose.
 */
#include "state/wardrobe.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "base/messages.h"
#include "proto/pet.pb.h"

namespace {

PerLogin<bool> known;  // the first message tells what the hero already owns, which is no gain

const On<about_pet_pb::Wardrobe> told{[](const about_pet_pb::Wardrobe& told) {
  const bool first = !std::exchange(*known, true);
  std::map<int, int> collected;
  // The tier is stored even in the first message, which announces no gain. An item that is new to
  // the map counts as tier 0 before.
  for (const auto& [item, tier] : told.looks())
    if (std::exchange(WardrobeInfo->tiers[item], tier) < tier && !first) collected[item] = tier;
  for (const auto& [slot, item] : told.worn()) WardrobeInfo->worn[slot] = item;
  if (told.has_shenwushowgold()) WardrobeInfo->shenwushowgold = told.shenwushowgold() == 1;
  wardrobeChanged();
  // Raised last, so that listeners find the record complete.
  for (const auto& [item, tier] : collected) lookCollected(item, tier);
}};

}  // namespace

int Wardrobe::tierOf(int itemId) const {
  const auto owned = tiers.find(itemId);
  return owned == tiers.end() ? 0 : owned->second;
}

bool hasTier(int itemId, int tier) {
  if (tier == 1) return true;
  // A look may have several rows; one suit with a bonus for two pieces at this tier is enough.
  for (const TableRow row : mydb_yiguishengji_tbl)
    if (row["对应物品id"] == itemId && yiguitaozhuang_table_index(row["触发套装id"], 2, tier)) return true;
  return false;
}

std::vector<int> looksOfSuit(int suit) {
  constexpr int most = 4;
  std::vector<int> looks;  // no look twice, since the table may have a row for each tier
  for (const TableRow row : mydb_yiguishengji_tbl)
    if (const int item = row["对应物品id"];
        row["触发套装id"] == suit && std::ssize(looks) < most && !std::ranges::count(looks, item))
      looks.push_back(item);
  return looks;
}

// Stops at the first tier without a row for two pieces, so a gap hides the tiers above it.
int highestTierOfSuit(int suit) {
  int highest = 0;
  while (yiguitaozhuang_table_index(suit, 2, highest + 1)) ++highest;
  return highest;
}

int tierOfSuit(int suit, int pieces, const std::map<int, int>& tiersOfLooks) {
  std::vector<int> tiers;
  for (const int look : looksOfSuit(suit))
    if (const auto owned = tiersOfLooks.find(look); owned != tiersOfLooks.end()) tiers.push_back(owned->second);
  // With the best first, tiers 3, 1, 2 become 3, 2, 1: two pieces give 2, while four give 0, as
  // only three looks are owned.
  std::ranges::sort(tiers, std::greater());
  return pieces >= 1 && pieces <= std::ssize(tiers) ? std::min(tiers[pieces - 1], highestTierOfSuit(suit)) : 0;
}

int slotOf(const TableRow& look) {
  const int category = look["分类"];
  return category == wholeLooks ? YG_WHOLE : category;
}

void showLook(int itemId, bool wears) {
  about_pet_pb::ShowLook show;
  show.set_baseid(itemId);
  show.set_takesoff(!wears);
  send(show);
}
void send_msg_19_20(int type, int sourceItemId, int targetItemId) {
  about_pet_pb::SwitchLook change;
  change.set_ntype(type);
  change.set_nsrcbaseid(sourceItemId);
  change.set_ntarbaseid(targetItemId);
  send(change);
}
