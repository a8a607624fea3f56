// Golden eggs of the practice world. A veteran has already smashed those of the first two tiers.
#include "state/golden_eggs.h"

#include "practice/belongings.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "proto/draws.pb.h"
#include "state/known_items.h"

namespace {

// The message told is also the working state: it has one tier for each egg smashed so far, in
// order, so its size says which tier is next. A tier's item stays set until a prize is claimed.
class Eggs {
 public:
  explicit Eggs(Player& player) : player(player) {
    constexpr int hammer = 804300, atFirst = 20;
    int& had = player.character.grown["golden eggs"][0];
    // The flag is set on the first visit, so the hammers are given once; later the tiers are
    // recalled up to the first empty one.
    if (!std::exchange(had, 1) && player.character.veteran) {
      alter(player, [](PracticeCharacter& hero) { give(hero, {hammer, atFirst}); });
      for (const auto& [place, prize] : {std::pair{3, Stack{items::rose, 1}}, {1, {items::bossTicket, 1}}}) open(place, prize);
    } else {
      for (int tier = 0; !keptOf(tier).empty(); ++tier) recall(keptOf(tier), *told.add_tiers());
    }
    tell();
  }

  Refusal smash(int tier, int place) {
    const TableRow row = mydb_egg_tbl[tier];
    // Tiers count from 1 and must be smashed in order, while places count from 0.
    if (!row || tier != told.tiers_size() + 1 || place < 0 || place >= row["总蛋数"]) return Refusal::notPossible;
    const Refusal refusal = charge(player, {{row["消耗道具"], row["消耗个数"]}});
    if (refusal != Refusal::none) return refusal;
    const Cell prizes = row["展示列"];
    const int item = anyOf(Split(prizes, "|"));
    open(place, {item, item == gold ? 10'000 : 1});
    draws::EggSmashed answer;
    answer.mutable_prize()->set_itemid(item);
    answer.mutable_prize()->set_itemcount(told.tiers(tier - 1).itemnum());
    player.reply(answer);
    tell();
    return Refusal::none;
  }

  Refusal claim(int tier) {
    if (tier < 1 || tier > told.tiers_size()) return Refusal::notPossible;
    if (!told.tiers(tier - 1).item()) return Refusal::alreadyHad;
    reward(player, {{told.tiers(tier - 1).item(), told.tiers(tier - 1).itemnum()}});
    // One claim settles all tiers: a veteran who takes the ticket of tier 2 loses the rose of tier
    // 1. So the reward must be given first.
    for (draws::Eggs::Tier& other : *told.mutable_tiers()) other.clear_item();
    if (told.tiers_size() == std::ssize(mydb_egg_tbl)) told.clear_tiers();  // the last egg is smashed: all begins anew
    tell();
    return Refusal::none;
  }

 private:
  void open(int place, const Stack& prize) {
    draws::Eggs::Tier& tier = *told.add_tiers();
    // The new tier is already counted, so the index is its number from 1.
    tier.set_index(told.tiers_size());
    tier.set_openindex(place);
    tier.set_item(prize.item);
    tier.set_itemnum(prize.count);
  }
  // Tiers count from 0 here, so tier 0 is kept under "golden egg 1".
  std::map<int, int>& keptOf(int tier) { return player.character.grown["golden egg " + std::to_string(tier + 1)]; }
  void tell() {
    for (int tier = 0; tier < std::ssize(mydb_egg_tbl); ++tier) {
      // Tiers that aren't smashed are left empty, which is where the constructor stops recalling.
      keptOf(tier).clear();
      if (tier < told.tiers_size()) keep(keptOf(tier), told.tiers(tier));
    }
    player.reply(told);
  }

  Player& player;
  draws::Eggs told;
};

const Feature eggs{[](Player& player) {
  const auto eggs = std::make_shared<Eggs>(player);
  player.on<draws::SmashEgg>([eggs](const auto& request) { return eggs->smash(request.tier(), request.place()); });
  player.on<draws::ClaimEgg>([eggs](const auto& request) { return eggs->claim(request.tier()); });
}};

}  // namespace
