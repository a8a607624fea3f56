// Dragon and tiger of the practice world. Its two pools of prizes change places after every four draws.
#include "state/dragon_tiger.h"

#include <algorithm>

#include "base/globals.h"
#include "base/random.h"
#include "practice/money.h"
#include "practice/recharges.h"
#include "practice/winners.h"
#include "state/activities.h"
#include "state/known_items.h"

namespace {

// Lets the player draw prizes with tickets earned by recharging (dragon) and by spending (tiger).
// Nothing but the number of draws made today is stored here: the tickets left, the pool in turn
// and the right to draw are worked out from it and from the day's money whenever they are needed.
// Payments, spending, queries and draws all end in tell(), which sends these figures and the list
// of winners.
const Feature dragonTigerOf{[](Player& player) {
  const auto winners = std::make_shared<Winners<wheels::DragonTigerLog>>(
      player, std::vector<Stack>{{items::dragonChest}, {items::dragonTigerToken, 10}, {items::risingStone, 3}, {ingots, 88}});
  const auto drawn = [&player]() -> int& { return doneToday(player.character, "dragon and tiger")[0]; };
  // Draws 1 to 4 of the day come from pool 1, 5 to 8 from pool 2, and the ninth from pool 1 again.
  const auto pool = [drawn] { return drawn() % 8 < 4 ? 1 : 2; };
  const int rechargedBefore = fromBefore(player.character, 3200), spentBefore = fromBefore(player.character, 4200);
  const auto ticketsFor = [](int ingots, Global price, Global limit) {
    // Only full portions count: 250 ingots at a price of 100 make 2 tickets. max() prevents a
    // division by zero if the price is set to 0.
    return std::min<int>(ingots / std::max<int>(1, globalValue(price)), globalValue(limit));
  };
  const auto dragons = [&player, ticketsFor, rechargedBefore] {
    return ticketsFor(rechargedBefore + rechargedToday(player.character), Global::rechargePerDragonTicket,
                      Global::dragonTicketsPerDay);
  };
  const auto tigers = [&player, ticketsFor, spentBefore] {
    return ticketsFor(spentBefore + spentToday(player.character), Global::spendingPerTigerTicket, Global::tigerTicketsPerDay);
  };
  const auto tell = [&player, drawn, pool, winners, dragons, tigers, rechargedBefore] {
    wheels::DragonTigerTickets tickets;
    tickets.set_ndragonticket(std::max(0, dragons() - drawn()));
    tickets.set_ntigerticket(std::max(0, tigers() - drawn()));
    tickets.set_ndtdayget(dragons());
    tickets.set_nttdayget(tigers());
    tickets.set_ndayyb(rechargedBefore + rechargedToday(player.character));
    tickets.set_nitemtype(pool());
    player.reply(tickets);
    winners->tell();
  };
  eachDay(player, tell);
  player.listen(player.pays, [tell](const Payment&) { tell(); });
  player.listen(player.spends, tell);
  player.on<wheels::QueryDragonTiger>([tell](const auto&) { tell(); });
  player.on<wheels::DrawDragonTiger>([&player, drawn, pool, tell, winners, dragons, tigers](const auto&) {
    constexpr int perPool = 12;
    const bool opening = menuOf(player.character.grown["activity"][0]) == ActivityMenu::DragonTiger_Open;
    // A draw uses one ticket of either kind, so the scarcer kind sets the limit.
    if (drawn() >= std::min(dragons(), tigers())) return Refusal::doneToday;
    wheels::DragonTigerDrawn answer;
    // Pool 1 holds prizes 1 to 12 and pool 2 holds 13 to 24, so a 5 from pool 2 becomes 17. This
    // must come before drawn() is raised, or the fourth draw would already use pool 2.
    answer.set_prize(randomNumber(1, perPool) + (pool() - 1) * perPool);
    const Stack prize = stackOf((opening ? mydb_dragonxtight2_tbl : mydb_dragonxtight_tbl)[answer.prize()]["道具"]);
    ++drawn();
    reward(player, {prize});
    winners->add(prize);
    player.reply(answer);
    tell();
    return Refusal::none;
  });
}};

}  // namespace
