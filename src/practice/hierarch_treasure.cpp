// The hierarch's treasure of the practice world.
#include "state/hierarch_treasure.h"

#include <algorithm>
#include <bit>

#include "base/globals.h"
#include "base/random.h"
#include "practice/editions.h"
#include "practice/money.h"
#include "practice/today.h"
#include "practice/winners.h"
#include "state/known_items.h"

namespace {

// Lets the hero pay ingots to draw prizes from a table, where a row can be won once a round. Two
// bit masks hold the round: the rows won and the boxes claimed. The number of rows won serves as
// the points, which set the price of the next draw and open the boxes.
class TreasureBoard {
 public:
  explicit TreasureBoard(Player& player) : player(player) {
    // Row n is bit n - 1, so this marks rows 2, 4, 9, 13 and 22 and makes five points.
    constexpr int before = 0b10'0000'0001'0001'0000'1010;  // what a veteran has already won, a bit for each row
    // try_emplace leaves a mask that is already kept alone, so this start doesn't overwrite later
    // draws.
    kept.try_emplace(won, fromBefore(player.character, before));
    eachDay(player, [this] { beginDay(); });
  }
  void beginDay() {
    if (newEditionSinceLastCall(player.character, "treasure")) beginRound();
    tell();
  }

  Refusal explore(bool batch) {
    wheels::TreasureExplored answer;
    int price = 0;
    // A batch shrinks to the rows still left: a limit of 10 with 3 rows left gives 3 draws, and 0
    // once the table is used up.
    const int times = std::max(0, std::min(batch ? int(globalValue(Global::hierarchDrawsAtOnce)) : 1, size() - points()));
    // The nth draw of a round costs what row n says, so two draws after 5 points cost rows 6 and 7
    // together. The sum must be ready before take() raises points().
    for (int i = 1; i <= times; ++i) price += int(mydb_jiaozhubaoxiang_tbl[points() + i]["扣除元宝"]);
    if (!times) return Refusal::notPossible;
    if (const Refusal refusal = charge(player, {{ingots, price}}); refusal != Refusal::none) return refusal;
    answer.set_err(1);
    for (int i = 0; i < times; ++i) answer.add_tindex(take());
    player.reply(answer);
    tell();
    return Refusal::none;
  }
  Refusal claim(int box) {
    const TableRow row = mydb_jiaozhubaoxiang_tbl[box];
    if (!row["道具"] || points() < row["次数"]) return Refusal::notPossible;
    if (kept[claimed] >> (box - 1) & 1) return Refusal::alreadyHad;
    kept[claimed] |= 1 << (box - 1);
    std::vector<Stack> things;
    for (const Cell thing : Split(row["道具"], "|")) things.push_back(stackOf(thing));
    reward(player, things);
    tell();
    return Refusal::none;
  }
  Refusal reset() {
    if (resets() >= resetsADay) return Refusal::doneToday;
    if (const Refusal refusal = charge(player, {{ingots, globalValue(Global::hierarchResetPrice)}}); refusal != Refusal::none)
      return refusal;
    ++resets();
    beginRound();
    tell();
    return Refusal::none;
  }
  void tell() {
    wheels::Treasure state;
    state.set_njf(points());
    state.set_ntimes(resetsADay - resets());
    state.set_ncelllog(kept[won]);
    state.set_nboxlog(kept[claimed]);
    player.reply(state);
    winners.tell();
  }

 private:
  void beginRound() {
    for (const TableRow box : mydb_jiaozhubaoxiang_tbl) claim(box.key());  // the player has paid for what still waits there
    // Comes after the claims, which read both masks: with the points gone, boxes that need some
    // would be refused.
    kept[won] = kept[claimed] = 0;
  }

  static constexpr int resetsADay = 3;
  int& resets() { return doneToday(player.character, "treasure")[0]; }
  static int size() { return static_cast<int>(mydb_jiaozhubaozang_tbl.size()); }
  int points() { return std::popcount(static_cast<unsigned>(kept[won])); }
  // Starts at a random row and walks on to the next free one, going from the last row to row 1.
  // The walk ends only if a row is free, which explore() ensures by its limit on the draws.
  int take() {
    int row = randomNumber(1, size());
    while (kept[won] >> (row - 1) & 1) row = row % size() + 1;
    kept[won] |= 1 << (row - 1);
    const Stack thing = stackOf(mydb_jiaozhubaozang_tbl[row]["道具"]);
    reward(player, {thing});
    winners.add(thing);
    return row;
  }

  Player& player;
  enum { won, claimed };
  std::map<int, int>& kept = player.character.grown["treasure"];
  Winners<wheels::TreasureLog> winners{
      player, {{704302}, {items::risingStone, 3}, {items::dragonChest}, {items::dragonSteel, 3}, {ingots, 88}}};
};

const Feature treasureOf{[](Player& player) {
  const auto board = std::make_shared<TreasureBoard>(player);
  player.on<wheels::QueryTreasure>([board](const auto&) { board->tell(); });
  player.on<wheels::ExploreTreasure>([board](const auto& request) { return board->explore(request.batch()); });
  player.on<wheels::ClaimTreasureBox>([board](const auto& request) { return board->claim(request.row()); });
  player.on<wheels::ResetTreasure>([board](const auto&) { return board->reset(); });
}};

}  // namespace
