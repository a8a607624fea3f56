// Treasures under the dragon ridge of the practice world. By digging, the hero falls into the vault.
#include "state/treasures.h"

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/dragon_ridge.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/treasures.pb.h"
#include "world/map.h"

namespace {

// The first two claims of a day cost nothing unless they are doubled.
constexpr int vault = 1408, freeChests = 2;

// Holds the chests opened during the present visit to the vault. open() draws a prize and stores
// it in the chest, and claim() hands out that stored prize. The chests are forgotten at each
// entry, whereas the number of claims is kept for the day.
class Vault {
 public:
  explicit Vault(Player& player) : player(player) {}

  void enter() { player.takenTo(vault, entranceOf(vault)); }
  // With the new day's count of claims, chests may be free again, so the flags are sent anew to a
  // player who is in the vault.
  void beginDay() {
    if (player.at.mapId == vault) tell(0);
  }
  void fillChests() {
    if (player.at.mapId != vault) return;
    chests.Clear();
    player.reply(chests);
  }

  Refusal open(int id) {
    // The chest must be an entry of the NPC table that belongs to the vault's map, so other ids
    // are refused.
    if (player.at.mapId != vault || mydb_npcgen_tbl[id]["MapID"] != vault) return Refusal::notThere;
    if (find(id)) return Refusal::alreadyHad;
    const int place = randomNumber(1, 6);
    const std::string prize = mydb_kuafuxunbao_tbl[place]["奖励"];
    // A prize is written as item and count: 500-3 would be three pieces of item 500.
    const Pieces parts = Split(prize, "-");
    auto& chest = *chests.add_chests();
    chest.set_id(id);
    chest.set_ntblindex(place);
    chest.set_nitemid(parts[0]);
    chest.set_nnum(parts[1]);
    tell(place);
    return Refusal::none;
  }

  Refusal claim(int id, int times) {
    treasures::Chests::Chest* chest = find(id);
    if (!chest || times < 1 || times > 2) return Refusal::notPossible;
    if (chest->bget()) return Refusal::alreadyHad;
    const TableRow prices = mydb_kuafuxunbao_tbl[chest->ntblindex()];
    const bool isFree = claimed() < freeChests;
    // Doubling is offered only while free claims are left. It costs ingots even then, whereas a
    // single claim is free for the first two and paid from the third on.
    if (times == 2 && !isFree) return Refusal::notPossible;
    const int price = times == 2 ? prices["双倍领取元宝消耗"] : isFree ? Cell() : prices["两次以后领取元宝"];
    if (const Refusal refusal = charge(player, {{ingots, price}}); refusal != Refusal::none) return refusal;
    // Must precede tell(), which derives the free flag of all chests from this count.
    ++claimed();
    chest->set_bget(true);
    reward(player, {{chest->nitemid(), chest->nnum() * times}});
    tell(0);
    addsRidgeEnergy(20);
    return Refusal::none;
  }

 private:
  // The pointer leads into the message itself, so it mustn't be kept across a change to the list
  // of chests.
  treasures::Chests::Chest* find(int id) {
    for (auto& chest : *chests.mutable_chests())
      if (chest.id() == id) return &chest;
    return nullptr;
  }
  // place is the table row just drawn, or 0 if no chest was opened.
  void tell(int place) {
    for (auto& chest : *chests.mutable_chests()) chest.set_bfree(claimed() < freeChests);
    chests.set_place(place);
    player.reply(chests);
  }

  Player& player;
  treasures::Chests chests;
  int& claimed() { return doneToday(player.character, "chests")[0]; }
};

const Feature treasure{[](Player& player) {
  // Inside this function the name hides the constant for the vault's map.
  const auto vault = std::make_shared<Vault>(player);
  eachDay(player, [=] { vault->beginDay(); });
  player.listen(player.entersMap, [=] { vault->fillChests(); });
  player.on<treasures::Dig>([=](const auto&) { vault->enter(); });
  player.on<treasures::OpenChest>([=](const auto& chest) { return vault->open(chest.chest()); });
  player.on<treasures::ClaimChest>([=](const auto& claim) { return vault->claim(claim.chest(), claim.times()); });
}};

}  // namespace
