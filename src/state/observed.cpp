/*
 * Receives what the player asked to see of others: a player's details, the levels of their
 * features, and single items. Details and features arrive in separate messages but fill the same
 * OtherInfo, each with its own event. Items aren't stored, only passed on through itemViewed.
 */
#include "state/observed.h"

#include "base/messages.h"
#include "base/screen_stack.h"
#include "proto/logic.pb.h"
#include "proto/ranking.pb.h"
#include "state/growing_messages.h"
#include "state/item_messages.h"
#include "state/role_messages.h"

namespace {

const On<logic::PlayerDetails> told{[](const logic::PlayerDetails& told) {
  *OtherInfo = {};
  HeroRecord& hero = OtherInfo->hero;
  readHero(told.hero(), hero);
  hero.id = told.hero().id();  // 0: the player isn't in view
  for (const int item : told.worn()) OtherInfo->worn.push_back({.dwBaseID = item, .btLocation = LocationType::EQUIP});
  // The message counts patterns from 1, Levels from 0: pattern 3 goes to place 2.
  for (const auto& [pattern, steps] : told.patterns())
    if (pattern > 0) OtherInfo->patterns[pattern - 1] = steps;
  playerObserved();
}};

// Adds to OtherInfo without clearing it. The details reset everything, so features that came
// before them would be lost.
const On<ranking::PlayerFeatures> featuresTold{[](const ranking::PlayerFeatures& told) {
  for (const equipment::Grown& feature : told.features())
    readGrown(feature, OtherInfo->features[static_cast<FunctionId>(feature.function())]);
  observedFeaturesTold();
}};

// The item's id is removed, since the hero can't do anything with another player's item.
const On<equipment::ItemDetails> itemTold{[](const equipment::ItemDetails& told) {
  if (!told.has_item()) return PushMsg("该物品已不存在");
  ItemRecord item = readItem(told.item());
  item.i64ItemID = 0;
  itemViewed(item);
}};

}  // namespace

void SendMsg_2_75(std::int64_t onlyId) {
  logic::ViewPlayer view;
  view.set_onlyid(onlyId);
  send(view);
}

// The hero's own item is shown at once and keeps its id; for others the server is asked, and
// itemTold shows the answer.
void viewItem(std::int64_t id, std::int64_t owner) {
  if (const std::optional<ItemRecord> own = PackageInfo.getItemBy64id(id)) return itemViewed(*own);
  equipment::ViewItem view;
  view.set_i64itemid(id);
  view.set_owner(owner);
  send(view);
}
