// Lucky star of the practice world.
#include "state/lucky_star.h"

#include <algorithm>

#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/daily_draws.h"
#include "practice/editions.h"
#include "practice/kept.h"
#include "practice/mail.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/today.h"
#include "practice/web.h"
#include "proto/draws.pb.h"
#include "state/known_items.h"

namespace {

// The second argument is 79,860, which is 22:11 counted in seconds from midnight.
constexpr DailyDraw stars{"lucky star draw", (22 * 60 + 11) * 60, 3};

class Cards {
 public:
  explicit Cards(Player& player) : player(player) {
    // What was saved has to be loaded before beginDay() runs, because its tell() writes state
    // back. Cards are read up to the first empty record, so their records must follow each other
    // without a gap. If there are none, a new set is dealt.
    recall(kept, state);
    for (int place = 0; !keptOf(place).empty(); ++place) recall(keptOf(place), *state.add_info());
    if (state.info().empty()) deal();
    eachDay(player, [this] { beginDay(); });
  }
  void beginDay() {
    constexpr int flipsADay = 20;
    if (newEditionSinceLastCall(player.character, "lucky star")) {
      state.clear_totaltimes();
      state.clear_gettimes();
    }
    // Unused flips don't add up from day to day: 5 left become 20, not 25. A number above 20 would
    // be kept.
    if (isFirstCallToday(player.character, "lucky star")) state.set_lefttimes(std::max(state.lefttimes(), flipsADay));
    tell();
  }

  // Besides telling the player, this saves the state and each card, so a method that changes
  // either has to call it afterwards.
  void tell() {
    state.set_bup(stars.isIn(player.character));
    keep(kept, state);
    for (int place = 0; place < state.info_size(); ++place) keep(keptOf(place), state.info(place));
    player.reply(state);
  }
  Refusal flip(int place) {
    if (state.lefttimes() < 1) return Refusal::doneToday;
    if (place < 1 || place > state.info_size() || state.info(place - 1).status() == turned) return Refusal::notPossible;
    draws::LuckyStar::Card& card = *state.mutable_info(place - 1);
    card.set_status(turned);
    state.set_lefttimes(state.lefttimes() - 1);
    state.set_totaltimes(state.totaltimes() + 1);
    // Joining comes before tell(), which asks the draw whether the hero is in it.
    stars.join(player.character);
    tell();
    draws::LuckyCardFlipped flipped;
    flipped.set_index(place);
    player.reply(flipped);
    // card points into state, so the reward has to come before deal() replaces the cards.
    reward(player, {{card.itemid(), card.count()}});
    if (std::ranges::all_of(state.info(), [](const auto& other) { return other.status() == turned; })) {
      deal();
      tell();
    }
    return Refusal::none;
  }
  Refusal claim() {
    const TableRow next = mydb_luckstartimes_tbl[state.gettimes() + 1];
    // A missing row means that the last reward has been claimed already, while a row that exists
    // but isn't reached yet is just not possible. The row is tested first, since the comparison
    // reads its column.
    if (!next || state.totaltimes() < next["次数"]) return next ? Refusal::notPossible : Refusal::alreadyHad;
    reward(player, {{next["物品ID"], next["物品数量"]}});
    state.set_gettimes(state.gettimes() + 1);
    tell();
    return Refusal::none;
  }

 private:
  void deal() {
    static const Stack prizes[] = {{gold, 50000},           {items::nineTurnsPotion, 3}, {items::refiningStone, 5},
                                   {items::bossTicket, 1},  {items::silverChest, 1},     {items::mountPill, 10},
                                   {items::roughStone, 50}, {items::warmJade, 1},        {items::thunderStone, 1},
                                   {items::goldenChest, 1}, {items::kingsSoul, 1},       {items::wine, 3}};
    state.clear_info();
    for (int place = 1; place <= LuckyStarRecord::cards; ++place) {
      const Stack& prize = anyOf(prizes);
      draws::LuckyStar::Card& card = *state.add_info();
      card.set_index(place);
      card.set_itemid(prize.item);
      card.set_count(prize.count);
      card.set_status(turned - 1);
    }
  }

  static constexpr int turned = 2;
  Player& player;
  std::map<int, int>& kept = player.character.grown["lucky star"];
  // place counts from 0 but the saved name from 1, so the first card is kept as "lucky card 1".
  std::map<int, int>& keptOf(int place) { return player.character.grown["lucky card " + std::to_string(place + 1)]; }
  draws::LuckyStar state;
};

const Feature cards{[](Player& player) {
  const auto cards = std::make_shared<Cards>(player);
  // What latest() returns can change without a request from this player, so the change itself
  // makes the state go out again, with bup worked out anew.
  tellWhenever(player, [] { return stars.latest(); }, [cards] { cards->tell(); });
  stars.whenWon(player, [&player](int) { sendDrawPrize(player, pricesOf(PageType::luckyStar).key()); });
  player.on<draws::QueryLuckyStar>([cards](const auto&) { cards->tell(); });
  player.on<draws::FlipLuckyCard>([cards](const auto& request) { return cards->flip(request.index()); });
  player.on<draws::ClaimLuckyFlips>([cards](const auto&) { return cards->claim(); });
}};

// The statistics service's list of lucky players.
const Service told{"GetInfo/AllLuckyRet.php", [](const HttpRequest&) { return "[" + stars.winnersOf(stars.latest()) + "]"; }};

}  // namespace
