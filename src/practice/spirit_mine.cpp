// The spirit-stone mine of the practice world.
#include "state/spirit_mine.h"

#include <algorithm>

#include "base/globals.h"
#include "base/random.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "practice/badges.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/kept.h"
#include "practice/mail.h"
#include "practice/money.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/games.pb.h"
#include "state/activities.h"

namespace {

// Lets the hero dig veins for stones, trade the stones for goods and win prizes by rank. A dig
// adds to three totals in the character's record: the stones in hand, those gained in this edition
// and those of the day. Purchases lower the first, the second unlocks goods and decides the place,
// and the third waits until the day's prizes are paid. Prizes are looked for every second and also
// before a new edition replaces the totals, because the place depends on them.
constexpr int yield = 20, limit = 5;
constexpr int enough = 20'000, special = 200'000;  // stones of a day for which there are prizes

class Mine {
 public:
  explicit Mine(Player& player) : player(player) {}

  // Stones count for an event, whose last prizes are still to come when the next one begins.
  void beginDay() {
    payPrizes();  // some may be for the event before the last one, if the player has been away that long
    if (newEditionSinceLastCall(player.character, "spirit mine")) {
      // Sets the old edition's total aside for days not yet paid and starts the new one with what
      // was gained today. Asking for today adds an entry of 0 if there is none, which pay() later
      // passes over as less than `enough`.
      gainedBefore = std::exchange(gained, byDay[today()]);
      tellRanking();
    }
    tell();
  }

  Refusal dig(int position, int way) {
    if (position > mineVeins) return Refusal::notPossible;
    if (const Refusal refusal = charge(way); refusal != Refusal::none) return refusal;
    // The repeated entries make small finds likelier: five of the nine bring 20 stones, two bring
    // 40, one 60 and one 100.
    constexpr int luck[] = {1, 1, 1, 1, 1, 2, 2, 3, 5};
    const int times = anyOf(luck);
    if (std::ssize(dug) == mineVeins || dug.contains(position)) dug.clear();  // the client has restored the veins
    // A position below 1 leaves the choice to the mine, which takes the lowest vein not yet dug:
    // with 1, 2 and 4 dug, that is 3. The search ends because a full set has just been cleared.
    if (position < 1)
      for (position = 1; dug.contains(position);) ++position;
    dug[position] = 1;
    stones += yield * times;
    gained += yield * times;
    byDay[today()] += yield * times;
    games::Dug found;
    found.set_position(position);
    found.set_multiplier(times);
    player.reply(found);
    tell();
    return Refusal::none;
  }

  Refusal buy(int goods) {
    const TableRow row = mydb_mineshop_tbl[goods];
    // Goods are unlocked by the total gained, which purchases don't lower, so spending stones
    // doesn't lock them again.
    if (!row || gained < row["历史矿石"]) return Refusal::notPossible;
    if (bought()[goods] >= limit) return Refusal::soldOut;
    if (stones < row["矿石"]) return Refusal::itemsShort;
    const std::vector<Stack> things{{row["物品ID"], row["数量"]}};
    // The list of costs is empty, since stones aren't items. The call lets charge() refuse the
    // goods before any stones are taken or the purchase is counted.
    if (const Refusal refusal = ::charge(player, {}, 0, things); refusal != Refusal::none) return refusal;
    stones -= static_cast<int>(row["矿石"]);
    ++bought()[goods];
    reward(player, things);
    tell();
    return Refusal::none;
  }

  void tell() {
    games::Mine mine;
    mine.set_mine(stones);
    mine.set_minehistory(gained);
    for (const auto& [position, done] : dug) mine.add_dug(position);
    for (const TableRow row : mydb_mineshop_tbl) {
      auto& goods = *mine.add_goods();
      goods.set_index(row.key());
      goods.set_buytimes(bought()[row.key()]);
      goods.set_totaltimes(limit);
    }
    player.reply(mine);
  }

  void tellRanking() const {
    games::MineRanking ranking;
    const auto add = [&](int rank, const std::string& name, int amount) {
      auto& entry = *ranking.add_players();
      entry.set_rank(rank);
      entry.set_rolename(utf2asc(name));
      entry.set_integral(amount);
    };
    // The place is one more than the number of people with more stones, so the hero goes before
    // those with as many. With 500 stones against 900, 500 and 300 he is second, and the other two
    // move to 3 and 4. This needs `people` in falling order.
    const int own = placeWith(gained);
    for (int rank = 1; const Person& person : people) {
      if (rank == own) add(rank++, player.character.name, gained);
      add(rank++, person.name, stonesOf(person));
    }
    if (own > std::ssize(people) && gained > 0) add(own, player.character.name, gained);
    player.reply(ranking);
  }

  // Sends the prizes for each day that has been over for ten minutes.
  void payPrizes() {
    constexpr int minutes = 10;
    // Until ten minutes past midnight, yesterday is held back: at 00:05 the last day to pay is the
    // one before it.
    const int last = server.ofDay() < 60 * minutes ? today() - 2 : today() - 1;
    while (!byDay.empty() && byDay.begin()->first <= last) {
      const auto [day, stones] = *byDay.begin();
      // Days before `begun` belong to the edition before, so they are ranked by its total.
      pay(stones, placeWith(day < begun ? gainedBefore : gained));
      byDay.erase(byDay.begin());
    }
  }

 private:
  static int stonesOf(const Person& person) { return static_cast<int>(person.power()); }
  static int placeWith(int stones) {
    return 1 + static_cast<int>(std::ranges::count_if(people, [=](const Person& other) { return stonesOf(other) > stones; }));
  }

  void pay(int stonesOfDay, int place) {
    constexpr int lastPlaces[] = {1, 2, 3, 5, 10, 20};
    const std::vector<TableRow>& tiers = entriesOf(globalValue(Global::spiritMineActivity));
    // Finds the first bound that isn't below the place: place 4 falls under 5, at index 3. Place
    // 21 gives index 6, which has no prize if there are six tiers.
    const auto tier = std::ranges::lower_bound(lastPlaces, place) - lastPlaces;
    if (stonesOfDay >= enough && tier < std::ssize(tiers)) sendMinePrizes(player, tiers[tier].key(), stonesOfDay >= special);
  }

  Refusal charge(int way) {
    if (way == forIngots) return ::charge(player, {{ingots, globalValue(Global::ingotsPerVein)}});
    return chargeBadges(player, globalValue(Global::badgesPerVein));
  }

  Player& player;
  std::map<int, int>& kept = player.character.grown["spirit mine"];
  int &stones = keptFrom(fromBefore(player.character, 640), kept, 0),
      &gained = keptFrom(fromBefore(player.character, 2600), kept, 1), &gainedBefore = kept[2];
  // The first day for which `gained` counts. Set by newEditionSinceLastCall().
  int& begun = player.character.grown["spirit mine edition"][0];
  std::map<int, int>&dug = player.character.grown["spirit veins"],  // by position
      &byDay = player.character.grown["spirit stones"];             // gained on days whose prizes are still to come
  std::map<int, int>& bought() { return doneIn(editionOf(player.character), player.character.grown["spirit goods"]); }
};

const Feature spiritMine{[](Player& player) {
  const auto mine = std::make_shared<Mine>(player);
  eachDay(player, [mine] { mine->beginDay(); });
  player.every(1, [mine] { mine->payPrizes(); });
  player.on<games::QueryMine>([mine](const auto&) { mine->tell(); });
  player.on<games::QueryMineRanking>([mine](const auto&) { mine->tellRanking(); });
  player.on<games::Dig>([mine](const auto& dig) { return mine->dig(dig.position(), dig.way()); });
  player.on<games::BuyFromMine>([mine](const auto& purchase) { return mine->buy(purchase.goods()); });
}};

}  // namespace
