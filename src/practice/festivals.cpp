// Prayers, pumpkins and football of the practice world.
#include <algorithm>
#include <array>

#include "base/globals.h"
#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/reward_lists.h"
#include "practice/today.h"
#include "proto/festivals.pb.h"
#include "state/activities.h"
#include "state/prayers.h"
#include "state/pumpkins.h"
#include "state/world_cup.h"

namespace {

// --- Prayers
class Prayers {
 public:
  explicit Prayers(Player& player) : player(player) {
    eachDay(player, [this] { tell(); });
  }

  // Uses up one of the prayers that left() counts. The gains of all prayers add up in `taken`,
  // from which discount() and so the price of the packs follow.
  Refusal pray() {
    if (!left()) return Refusal::notPossible;
    ++today(prayed);
    // A draw of 7 adds 700, that is 7 %, so a first prayer with this draw brings discount() from
    // 10000 to 9300.
    today(taken) += randomNumber(5, 15) * 100;
    tell();
    return Refusal::none;
  }
  Refusal addTime() {
    if (online() >= NewYearPrayRecord::enough) return Refusal::atTheTop;
    const Refusal refusal = charge(player, {{ingots, pricesOf(PageType::prayer)["关键字2|key2"]}});
    // Half an hour, in seconds, is what left() asks for one prayer, so each purchase brings one
    // more until the online time reaches its cap.
    if (refusal == Refusal::none) today(bought) += 30 * 60;
    tell();
    return refusal;
  }
  Refusal refresh() {
    constexpr int perDay = 3;
    if (today(refreshed) >= perDay) return Refusal::doneToday;
    // Once a pack is bought, the three packs stay for the day: `times` and `chosen` refer to the
    // cell, and would otherwise count for a different pack.
    if (today(times)) return Refusal::notPossible;
    const Refusal refusal = charge(player, {{ingots, pricesOf(PageType::prayer)["关键字3|key3"]}});
    if (refusal == Refusal::none) {
      ++today(refreshed);
      shuffle();
    }
    tell();
    return refusal;
  }
  Refusal buy(const festivals::BuyPrayerPack& request) {
    const int cell = request.cell();
    // Cells count from 1. After the first purchase of the day, `chosen` binds the player to that
    // cell, while 0 means that he is still free to choose.
    if (cell < 1 || cell > 3 || (today(chosen) && today(chosen) != cell)) return Refusal::notPossible;
    // The client repeats the pack and the discount that it shows. If either has changed since, the
    // purchase is refused, so that nobody pays for something other than what he saw.
    if (request.pack() != packOf(cell) || request.ndiscount() != discount()) return Refusal::notForSale;
    const TableRow pack = mydb_xinnianqiyuan_tbl[packOf(cell)];
    if (today(times) >= pack["限购次数"]) return Refusal::doneToday;
    const std::vector<Stack> things{{pack["物品ID"], pack["数量"]}};
    // The discount is the part still to pay, in 0.01 %: a pack of 500 at 9300 costs 465, and
    // fractions are cut off. The counters and the reward follow only after the charge has
    // succeeded.
    const Refusal refusal = charge(player, {{ingots, static_cast<int>(pack["礼包原价"] * discount() / 10000)}}, 0, things);
    if (refusal != Refusal::none) return refusal;
    ++today(times);
    today(chosen) = cell;
    reward(player, things);
    tell();
    return Refusal::none;
  }

  void tell() {
    festivals::Prayer told;
    told.set_onlinetime(online());
    told.set_npraytimes(left());
    told.set_ndiscount(discount());
    for (int cell = 1; cell <= 3; ++cell) told.add_packs(packOf(cell));
    told.set_nbuytimes(today(times));
    told.set_nselectcell(today(chosen));
    player.reply(told);
  }

 private:
  // These are keys of the day's counters. `packs` has to stay last, since the two keys after it
  // hold the packs of the second and third cells.
  enum Today {
    prayed,
    taken,
    bought,
    refreshed,
    times,
    chosen,
    packs
  };  // `taken`: the discount from prayers, in 0.01 %; `packs`: the first of three keys
  int& today(int what) { return doneToday(player.character, "prayers")[what]; }

  int online() { return fromBefore(player.character, 40 * 60) + today(bought) + secondsThere(player.character); }
  // One prayer for each full half hour: 75 minutes give two if the cap allows, and after one
  // prayer one is left. The time is capped before the division, and the result never falls below
  // zero.
  int left() { return std::max(0, std::min(online(), NewYearPrayRecord::enough) / (30 * 60) - today(prayed)); }
  int discount() { return 10000 - today(taken); }
  int packOf(int cell) {
    // Packs are numbered from 1, so 0 means that none have been drawn today. The first look at any
    // cell draws all three.
    if (!today(packs)) shuffle();
    return today(packs + cell - 1);
  }
  void shuffle() {
    const auto shown = [this] { return std::array{today(packs), today(packs + 1), today(packs + 2)}; };
    // Each cell has a pair of its own: 1 or 2, 3 or 4, 5 or 6. The draw is repeated until at least
    // one cell differs. On the first draw of a day the old values are zeros, so one round is
    // enough.
    for (const auto before = shown(); shown() == before;)  // the player has paid for others
      for (int i = 0; i < 3; ++i) today(packs + i) = randomNumber(1, 2) + 2 * i;
  }

  Player& player;
};

const Feature prayers{[](Player& player) {
  // The daily callback holds only a bare `this`. The handlers share ownership of the object and so
  // keep it alive for that callback.
  const auto prayers = std::make_shared<Prayers>(player);
  player.on<festivals::Pray>([=](const auto&) { return prayers->pray(); });
  player.on<festivals::AddPrayerTime>([=](const auto&) { return prayers->addTime(); });
  player.on<festivals::RefreshPrayerPacks>([=](const auto&) { return prayers->refresh(); });
  player.on<festivals::BuyPrayerPack>([=](const auto& request) { return prayers->buy(request); });
  player.on<festivals::QueryPrayer>([=](const auto&) { prayers->tell(); });
}};

// The player claims a prize by sending an address, which uses up the voucher.
const Feature prizes{[](Player& player) {
  player.on<festivals::PrizeContact>(
      [&player](const festivals::PrizeContact& contact) { refuse(player, chargePieces(player, {contact.i64itemid()})); });
}};

// --- Pumpkins
class PumpkinField {
 public:
  explicit PumpkinField(Player& player) : player(player) {
    // Writing to a new place makes the map grow, which ends the loop. A board that the character
    // already has is full, so it stays as it was.
    for (int place = 0; board.size() < side * side; ++place) board[place] = randomKind();
    // merge() adds only the kinds that have no entry yet, so counts that the character already has
    // aren't overwritten.
    smashed.merge(fromBefore(player.character, std::map<int, int>{{1, 40}, {2, 65}}));
    eachDay(player, [this] { beginDay(); });
  }
  void beginDay() {
    if (newEditionSinceLastCall(player.character, "pumpkins")) {
      // Finished quests are claimed before the counters are cleared. One quest may be due several
      // times: with 25 done and 10 needed, it is claimed twice if its limit allows, and the
      // remaining 5 are dropped.
      for (const TableRow quest : mydb_eliminatequest_tbl)  // the player has paid for the pumpkins that he has smashed
        while (status(quest.key()) == 1) claim(quest.key());
      progress.clear();
      claimed.clear();
    }
    keptFrom(fromBefore(player.character, 7), progress, 1);
    tell();
    tellQuests();
  }

  // The board is stored row by row, and rows and columns are sent counting from 0, whereas smash()
  // receives x as the column and y as the row, both counting from 1.
  void tell() {
    festivals::Pumpkins told;
    for (int place = 0; place < side * side; ++place) {
      auto& cell = *told.add_cells();
      cell.set_nrow(place / side);
      cell.set_ncol(place % side);
      cell.set_ntype(board[place]);
    }
    for (int kind = 0; kind < kinds; ++kind) told.add_typelog(smashed[kind]);
    told.set_bfree(times() == 0);
    told.set_times(times());
    player.reply(told);
  }

  // Checks come first, then the charge, and only then does the board change. A refused smash
  // therefore costs nothing and leaves the pumpkins as they are.
  Refusal smash(const festivals::SmashPumpkins& request) {
    const int x = request.x(), y = request.y();
    if (x < 1 || x > side || y < 1 || y > side) return Refusal::notPossible;
    const int kind = board[(y - 1) * side + x - 1];
    // The client may show an old board, or offer a free smash that is already used. It gets the
    // present state, and the player isn't charged for something he didn't expect.
    if (kind != request.ntype() || (request.bfree() && times())) {
      tell();
      return Refusal::notPossible;
    }
    if (const Refusal refusal = charge(player, {{ingots, times() ? int(globalValue(Global::pumpkinPrice)) : 0}});
        refusal != Refusal::none)
      return refusal;
    // This has to follow the charge, because the price depends on it: the first smash of a day
    // costs 0 ingots.
    ++times();
    int hit = 0;
    take(x - 1, y - 1, kind, hit);
    for (int column = 0; column < side; ++column) settle(column);
    festivals::PumpkinRewards won;
    draw(*won.mutable_items(), mydb_eliminatereward_tbl[kind]["奖励物品"]);
    smashed[kind] += hit;
    constexpr int life = 100;
    // The surplus isn't carried over: 97 smashed and 6 more make 103, which brings the extra prize
    // once, and the count starts again from 0.
    if (smashed[kind] >= life) {
      smashed[kind] = 0;
      draw(*won.mutable_killitems(), mydb_eliminatereward_tbl[kind]["额外奖励物品"]);
      advance(4, 1);
    }
    player.reply(won);
    advance(1, hit);
    // The quests count different things: 1 and the kind's own quest count cells, 4 counts how
    // often a kind reached its hundred, and 5 counts smashes. A plain pumpkin has no quest of its
    // own.
    if (kind != pumpkin) advance(kind == squash ? 2 : 3, hit);
    advance(5, 1);
    tell();
    tellQuests();
    return Refusal::none;
  }

  Refusal claim(int id) {
    const TableRow row = mydb_eliminatequest_tbl[id];
    if (status(id) != 1) return status(id) ? Refusal::alreadyHad : Refusal::notPossible;
    ++claimed[id];
    // Only the needed number is taken off, so the surplus counts toward the next round: 13 done
    // with 10 needed leaves 3.
    progress[id] -= int(row["所需次数"]);
    std::vector<Stack> things;
    for (const auto& [item, count] : listed(row["奖励物品"])) things.push_back({item, count});
    reward(player, things);
    tellQuests();
    return Refusal::none;
  }

  void tellQuests() {
    festivals::PumpkinQuests told;
    for (const TableRow row : mydb_eliminatequest_tbl) {
      auto& quest = *told.add_quests();
      quest.set_nquestid(row.key());
      quest.set_ntimes(progress[row.key()]);
      quest.set_nstatus(status(row.key()));
      quest.set_nquesttimes(claimed[row.key()]);
    }
    player.reply(told);
  }

 private:
  static constexpr int side = PumpkinBoard::side, kinds = 4;
  // One in seven is a silver skull. No kind may be 0, since take() and settle() use 0 for an
  // emptied cell.
  static int randomKind() { return randomNumber(1, 7) == 7 ? silverSkull : randomNumber(squash, pumpkin); }
  // Reads "item:count" entries divided by "|": "5:2|9:1" gives two of item 5 and one of item 9. An
  // empty cell gives an empty list.
  static std::vector<std::pair<int, int>> listed(const Cell& list) {
    std::vector<std::pair<int, int>> items;
    if (list)
      for (const Cell entry : Split(list, "|")) items.emplace_back(Split(entry, ":")[0], Split(entry, ":")[1]);
    return items;
  }

  void take(int x, int y, int kind, int& hit) {
    if (x < 0 || y < 0 || x >= side || y >= side || board[y * side + x] != kind) return;
    // The cell is emptied before its neighbours are visited, so that they don't come back to it.
    // This is what ends the recursion, and it works only while `kind` isn't 0. Cells that touch
    // just at a corner don't count as neighbours.
    board[y * side + x] = 0;
    ++hit;
    for (const auto& [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) take(x + dx, y + dy, kind, hit);
  }
  // Moves what is left toward the last row and fills the rest with new kinds: 2, 0, 1 becomes new,
  // 2, 1. `row` never falls behind `from`, so no cell is overwritten before it has been read.
  void settle(int column) {
    int row = side - 1;
    for (int from = side - 1; from >= 0; --from)
      if (const int kind = board[from * side + column]) board[row-- * side + column] = kind;
    for (; row >= 0; --row) board[row * side + column] = randomKind();
  }

  void draw(auto& items, const Cell& list) {
    const auto all = listed(list);
    if (all.empty()) return;
    const auto [item, count] = anyOf(all);
    auto& won = *items.Add();
    won.set_itemid(item);
    won.set_itemcount(count);
    reward(player, {{item, count}});
  }

  int& times() { return doneToday(player.character, "pumpkins")[0]; }
  void advance(int quest, int by) { progress[quest] += by; }
  // 2: claimed as often as allowed; 1: ready to be claimed; 0: not yet done. The limit is checked
  // first, so further progress doesn't make a used-up quest claimable.
  int status(int id) {
    const TableRow row = mydb_eliminatequest_tbl[id];
    return claimed[id] >= row["任务次数"] ? 2 : progress[id] >= row["所需次数"];
  }

  Player& player;
  // These refer to maps inside the character, so a change made here needs no separate step to be
  // stored there.
  std::map<int, int>&board = player.character.grown["pumpkin board"],
                &smashed = player.character.grown["pumpkins smashed"];  // by kind
  std::map<int, int>&progress = player.character.grown["pumpkin quests"], &claimed = player.character.grown["pumpkin rewards"];
};

const Feature pumpkinField{[](Player& player) {
  const auto field = std::make_shared<PumpkinField>(player);
  player.on<festivals::QueryPumpkins>([=](const auto&) { field->tell(); });
  player.on<festivals::SmashPumpkins>([=](const auto& request) { return field->smash(request); });
  player.on<festivals::QueryPumpkinQuests>([=](const auto&) { field->tellQuests(); });
  player.on<festivals::ClaimPumpkinQuest>([=](const auto& request) { return field->claim(request.id()); });
}};

// --- Football: a stage with the player's bets is played when the client next asks for the bets. At midnight, the present
// stage is played if the player has named a champion. A new tournament begins if he has named none, or has had his
// reward.
class Cup {
 public:
  explicit Cup(Player& player) : player(player) {
    recall(keptBets, bets);
    // The stored teams are taken out first, because begin() writes them again while the matches
    // are rebuilt from them.
    const std::map<int, int> before = std::exchange(keptTeams, {});
    for (auto team = before.begin(); team != before.end();) {
      std::vector<int> teams;
      // Keys are sorted, so each stage is one unbroken run: 100 to 115 for the first, 200 to 207
      // for the second. Dividing by perLevel gives the stage.
      for (const int level = team->first / perLevel; team != before.end() && team->first / perLevel == level; ++team)
        teams.push_back(team->second);
      begin(teams);
    }
    eachDay(player, [this] { beginDay(); });
  }
  void beginDay() {
    if (isFirstCallToday(player.character, "football")) {
      // After the final, stage() is 5 and there is nothing left to play. The finished tournament
      // then stays until uworldcupawardlog is no longer 0.
      if (bets.uworldcupbetonchampion() && stage() <= std::ssize(setters)) play();
      else if (!bets.uworldcupbetonchampion() || bets.uworldcupawardlog()) beginAnew();
    }
    tell();
  }

  void lookAgain() {
    if (stage() <= std::ssize(setters) && betOn(stage())) play();
    tell();
  }
  Refusal bet(const festivals::BetOnWorldCup& request) {
    // One bet per stage, and only for the present one. The range has to be checked before betOn(),
    // which uses the stage as an index into four bets.
    if (request.stage() != stage() || stage() > std::ssize(setters) || betOn(stage())) return Refusal::notPossible;
    (bets.*setters[stage() - 1])(request.teams());
    if (stage() == 1) bets.set_uworldcupbetonchampion(request.champion());
    tell();
    return Refusal::none;
  }
  Refusal claim(int gift) {
    const std::uint32_t had = bets.uworldcupawardlog();
    if (!mydb_worldcupreward_tbl.has(gift)) return Refusal::notPossible;
    // Each gift has one bit: gift 3 is stored as 8. The table is asked first, so a number without
    // a row never reaches the shift.
    if (had >> gift & 1) return Refusal::alreadyHad;
    bets.set_uworldcupawardlog(had | 1u << gift);
    reward(player, stacksOf(mydb_worldcupreward_tbl[gift]["奖励物品"]));
    tell();
    return Refusal::none;
  }

  void tell() {
    // Bets are stored only here, so whatever changes them has to end with tell(), or the change is
    // lost when the object is built again.
    keep(keptBets, bets);
    player.reply(bets);
    player.reply(matches);
  }

 private:
  int stage() const { return matches.levels_size(); }  // the fifth holds the champion
  std::uint32_t betOn(int stage) const {
    return std::array{bets.uworldcupbeton16(), bets.uworldcupbeton8(), bets.uworldcupbeton4(), bets.uworldcupbeton2()}[stage - 1];
  }

  void beginAnew() {
    matches.Clear();
    keptTeams.clear();
    // A bet other than 0 counts as placed, so old ones would block betting in the new tournament
    // and let its stages be played at once.
    for (const auto setBet : setters) (bets.*setBet)(0);
    bets.set_uworldcupbetonchampion(0);
    bets.set_uworldcupawardlog(0);
    begin({9, 13, 4, 5, 6, 1, 15, 12, 17, 22, 25, 32, 23, 18, 31, 28});
  }
  // Each match is decided by an even draw. Winners keep the order of their matches, so those of
  // the first two meet next, and 16 teams shrink to 8, 4, 2 and 1.
  void play() {
    std::vector<int> winners;
    for (const auto& match : matches.levels(stage() - 1).matches())
      winners.push_back(randomNumber(0, 1) ? match.nhometeam() : match.nawayteam());
    begin(winners);
  }
  void begin(const std::vector<int>& teams) {
    // The level is added first because stage() counts levels: the keys and the period below need
    // the number of the new stage.
    auto& level = *matches.add_levels();
    for (std::size_t i = 0; i < teams.size(); ++i) keptTeams[stage() * perLevel + static_cast<int>(i)] = teams[i];
    for (std::size_t i = 0; i < teams.size(); i += 2) {
      auto& match = *level.add_matches();
      match.set_nhometeam(teams[i]);
      // The champion stands alone in the last level, so that match has no away team.
      if (i + 1 < teams.size()) match.set_nawayteam(teams[i + 1]);
    }
    bets.set_nperiodtype(2 * stage() - 1);  // odd periods are for bets, and even ones for the matches
  }
  // The order has to match betOn(): the entry at `stage - 1` sets the bet that betOn(stage) reads.
  static constexpr void (festivals::WorldCupBets::* setters[])(std::uint32_t) = {
      &festivals::WorldCupBets::set_uworldcupbeton16, &festivals::WorldCupBets::set_uworldcupbeton8,
      &festivals::WorldCupBets::set_uworldcupbeton4, &festivals::WorldCupBets::set_uworldcupbeton2};
  static constexpr int perLevel = 100;
  Player& player;
  std::map<int, int>&keptBets = player.character.grown["football bets"], &keptTeams = player.character.grown["football teams"];
  festivals::WorldCupBets bets;
  festivals::WorldCupMatches matches;
};

const Feature football{[](Player& player) {
  const auto cup = std::make_shared<Cup>(player);
  player.on<festivals::QueryWorldCupBets>([=](const auto&) { cup->lookAgain(); });
  player.on<festivals::QueryWorldCupMatches>([=](const auto&) { cup->tell(); });
  player.on<festivals::BetOnWorldCup>([=](const auto& request) { return cup->bet(request); });
  player.on<festivals::ClaimWorldCup>([=](const auto& request) { return cup->claim(request.reward()); });
}};

}  // namespace
