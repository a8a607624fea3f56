// The wheel for ingots spent, of the practice world.
#include "state/spend_wheel.h"

#include <algorithm>

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/recharges.h"
#include "proto/festivals.pb.h"
#include "state/known_items.h"

namespace {

// Turns ingots spent into turns of a wheel. Each request for a turn is checked against the
// spending, draws a prize among the table rows for the hero's class, pays it out and adds it to
// the log. The same report of spending, turns and log goes out after a turn, on request, when
// ingots are spent and through eachDay().
constexpr const char* others[] = {"醉卧长安", "沐晚晴", "青丘月", "独孤问天"};

std::int64_t ago(int hours) { return static_cast<std::int64_t>(systemTime()) - hours * 3600; }

const Feature spendWheelOf{[](Player& player) {
  festivals::SpendWheelLog* const log = &remembered<festivals::SpendWheelLog>(player.character.id);
  // Adds wins only until the log holds four, so a log that is already filled stays as it is. They
  // lie 30, 23, 16 and 9 hours back, oldest first.
  for (int i = 0; log->wins_size() < 4; ++i) {
    auto& win = *log->add_wins();
    win.set_item(i % 2 ? items::dragonChest : items::dragonSteel);
    win.set_time(ago(30 - 7 * i));
    win.set_name(utf2asc(others[i]));
  }
  const auto turns = [&player]() -> int& {
    return doneIn(editionOf(player.character), player.character.grown["spend wheel"])[0];
  };
  const auto spent = [&player] {
    return fromBefore(player.character, 4200) + spentSince(editionOf(player.character).begins, player.character);
  };
  const auto tell = [&player, turns, spent, log] {
    festivals::SpendWheel state;
    state.set_ncostyb(spent());
    state.set_ntimes(turns());
    player.reply(state);
    player.reply(*log);
  };
  eachDay(player, tell);
  player.listen(player.spends, tell);
  player.on<festivals::QuerySpendWheel>([tell](const auto&) { tell(); });
  player.on<festivals::TurnSpendWheel>([&player, turns, spent, tell, log](const auto&) {
    const int price = std::max<int>(1, pricesOf(PageType::spendWheel)["关键字3|key3"]);
    // Each full price spent allows one turn: at a price of 500, 1,700 ingots allow 3, and a fourth
    // is refused. The lower bound of 1 above keeps this from dividing by zero.
    if (turns() >= spent() / price) return Refusal::notPossible;
    std::vector<TableRow> prizes;
    for (const TableRow row : mydb_costtreasure_tbl)
      if (row["职业"] == player.character.job) prizes.push_back(row);
    const TableRow prize = anyOf(prizes);
    ++turns();
    reward(player, {{prize["道具ID"], prize["数量"]}});
    auto& win = *log->add_wins();
    win.set_item(prize["道具ID"]);
    win.set_time(ago(0));
    win.set_name(utf2asc(player.character.name));
    tell();
    festivals::SpendWheelTurned turned;
    turned.set_item(prize["道具ID"]);
    player.reply(turned);
    return Refusal::none;
  });
}};

}  // namespace
