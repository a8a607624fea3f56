// The fortune wheel, the hierarch's treasure, dragon and tiger, and the appraisal of the practice world.
#include "state/wheels.h"

#include <algorithm>
#include <bit>

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/wheels.pb.h"
#include "state/activities.h"

namespace {

// Ingots are an item like others, so prices and prizes alike are stacks of it.
constexpr int ingots = 701002;

// Turns a cell like "801053:3" into item 801053 with a count of 3.
Stack stackOf(const Cell& entry) { return {Split(entry, ":")[0], Split(entry, ":")[1]}; }

// Who has won what: the player and others before, and then the player.
template <class Log>
class Winners {
 public:
  // The prizes are taken as oldest first, two hours apart. Four of them are 8, 6, 4 and 2 hours
  // old and go to the names 0, 3, 2 and 1; those at 8 and 4 hours are also noted for the player,
  // as won 9 and 5 hours ago.
  Winners(Player& player, const std::vector<Stack>& before) : player(player) {
    constexpr const char* others[] = {"醉卧长安", "沐晚晴", "青丘月", "独孤问天"};
    int hours = 2 * static_cast<int>(before.size());
    for (const Stack& won : before) {
      note(*log.add_all(), others[hours / 2 % 4], won, hours);
      if (hours % 4 == 0) note(*log.add_my(), player.character.name, won, hours + 1);
      hours -= 2;
    }
  }
  // Only notes the prize, at the end of both lists, which keeps them in order of time. The client
  // sees it at the next tell, so several prizes can go out in one message.
  void add(const Stack& won) {
    note(*log.add_my(), player.character.name, won, 0);
    note(*log.add_all(), player.character.name, won, 0);
  }
  void tell() const { player.reply(log); }

 private:
  static void note(wheels::Win& win, const std::string& name, const Stack& won, int hoursAgo) {
    win.set_name(utf2asc(name));
    win.set_time(static_cast<std::uint32_t>(systemTime()) - hoursAgo * 3600);
    win.set_itemid(won.item);
    win.set_count(won.count);
  }
  Player& player;
  Log log;
};

// --- The fortune wheel
class Wheel {
 public:
  // The default values of the members are set before this body runs, so the log and the first
  // offer are ready to be sent.
  explicit Wheel(Player& player) : player(player) { winners.tell(), tell(); }

  void buy() {
    const TableRow pack = mydb_hongfulunpan_tbl[offered];
    // The limit is tested first, so nothing is spent once all packs are bought. Each pack bought
    // also allows one turn of the wheel.
    if (kept[bought] < packs && spend(player, {{ingots, pack["需要元宝"]}})) {
      ++kept[bought];
      reward(player, {{pack["物品id"], pack["物品数量"]}});
      offered = another();
    }
    tell();
  }
  void turn() {
    if (kept[turned] < kept[bought]) {
      ++kept[turned];
      wheels::FortuneWheelTurned answer;
      // Rows 1 to 8 of the table are the places on the wheel; the rows after them are the packs
      // for sale, from which another() draws.
      answer.set_nitemindex(randomNumber(1, places));
      const TableRow prize = mydb_hongfulunpan_tbl[answer.nitemindex()];
      reward(player, {{prize["物品id"], prize["物品数量"]}});
      winners.add({prize["物品id"], prize["物品数量"]});
      player.reply(answer);
      winners.tell();
    }
    tell();
  }
  void refresh() {
    constexpr int price = 20;
    // The offer changes only if the price was paid, and the draw may show the same pack again.
    if (spend(player, {{ingots, price}})) offered = another();
    tell();
  }

 private:
  static constexpr int packs = 8, places = 8;
  // With 20 rows in the table, this draws from 9 to 20. The table must have more than 8 rows.
  static int another() { return randomNumber(places + 1, static_cast<int>(mydb_hongfulunpan_tbl.size())); }
  void tell() {
    wheels::FortuneWheel state;
    // After 3 packs and 1 turn, the client is told of 5 packs still to buy and 2 turns still to
    // make.
    state.set_buytime(packs - kept[bought]);
    state.set_rolltime(kept[bought] - kept[turned]);
    state.set_itemindex(offered);
    player.reply(state);
  }

  // Members are set up in the order they are declared, and `kept` and `winners` both need the
  // player, so it comes first.
  Player& player;
  enum { bought, turned };
  std::map<int, int>& kept = player.character.grown["fortune wheel"];
  int offered = another();
  Winners<wheels::FortuneWheelLog> winners{player, {{703004}, {801013, 2}, {801004, 10}, {801051}}};
};

const Feature fortuneWheelOf{[](Player& player) {
  const auto wheel = std::make_shared<Wheel>(player);
  player.on<wheels::TurnFortuneWheel>([wheel](const auto& request) {
    // An operation other than these three gets no answer.
    if (request.operation() == 1) wheel->buy();
    if (request.operation() == 2) wheel->turn();
    if (request.operation() == 3) wheel->refresh();
  });
}};

// --- The hierarch's treasure
class TreasureBoard {
 public:
  explicit TreasureBoard(Player& player) : player(player) {
    // Five bits are set, for rows 2, 4, 9, 13 and 22. They are stored only if the key is absent,
    // so neither later progress nor the 0 left by a reset is overwritten.
    constexpr int before = 0b10'0000'0001'0001'0000'1010;  // he has been here
    kept.try_emplace(won, before);
    tell();
  }

  void explore(bool batch) {
    wheels::TreasureExplored answer;
    int price = 0;
    // A batch shrinks to the cells still closed: with 25 cells, 22 of them won, a batch of 10
    // becomes 3. With none left it is 0, and nothing is spent.
    const int times = std::max(0, std::min(batch ? int(globalValue(393)) : 1, size() - points()));
    // The price depends on how many cells are open already: after 5, two more cost rows 6 and 7
    // together. The sum is paid at once, before take() changes the points.
    for (int i = 1; i <= times; ++i) price += int(mydb_jiaozhubaoxiang_tbl[points() + i]["扣除元宝"]);
    if (times && spend(player, {{ingots, price}})) {
      answer.set_err(1);
      for (int i = 0; i < times; ++i) answer.add_tindex(take());
    }
    player.reply(answer);
    tell();
  }
  void claim(int box) {
    const TableRow row = mydb_jiaozhubaoxiang_tbl[box];
    // A row without things has no box. Box 3 is marked by bit 2, and is open to a claim once
    // enough cells have been won.
    if (row["道具"] && points() >= row["次数"] && !(kept[claimed] >> (box - 1) & 1)) {
      kept[claimed] |= 1 << (box - 1);
      std::vector<Stack> things;
      for (const Cell thing : Split(row["道具"], "|")) things.push_back(stackOf(thing));
      reward(player, things);
    }
    tell();
  }
  void reset() {
    if (kept[resets] < mostResets && spend(player, {{ingots, globalValue(391)}})) {
      ++kept[resets];
      // With no points, prices start at the first row again and the boxes can be earned anew. The
      // keys stay in the map, so the starting cells don't come back.
      kept[won] = kept[claimed] = 0;
    }
    tell();
  }
  void tell() {
    wheels::Treasure state;
    state.set_njf(points());
    state.set_ntimes(mostResets - kept[resets]);
    state.set_ncelllog(kept[won]);
    state.set_nboxlog(kept[claimed]);
    player.reply(state);
    winners.tell();
  }

 private:
  static constexpr int mostResets = 3;
  static int size() { return static_cast<int>(mydb_jiaozhubaozang_tbl.size()); }
  // The bits of `won` are both the map of open cells and, counted, the score. An int holds the
  // whole board, so its size is bounded by the bits of an int.
  int points() { return std::popcount(static_cast<unsigned>(kept[won])); }
  // Needs at least one closed cell, or the search would never end; explore() sees to that. It
  // starts at a random row and goes on to the next closed one, from the last row back to the
  // first: of 25 rows, 25 is followed by 25 % 25 + 1 = 1.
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
  enum { won, claimed, resets };
  std::map<int, int>& kept = player.character.grown["treasure"];
  Winners<wheels::TreasureLog> winners{player, {{704302}, {801053, 3}, {703004}, {801014, 3}, {701002, 88}}};
};

const Feature treasureOf{[](Player& player) {
  const auto board = std::make_shared<TreasureBoard>(player);
  player.on<wheels::QueryTreasure>([board](const auto&) { board->tell(); });
  player.on<wheels::ExploreTreasure>([board](const auto& request) { board->explore(request.batch()); });
  player.on<wheels::ClaimTreasureBox>([board](const auto& request) { board->claim(request.row()); });
  player.on<wheels::ResetTreasure>([board](const auto&) { board->reset(); });
}};

// --- Dragon and tiger: the second pool comes after a few draws
const Feature dragonTigerOf{[](Player& player) {
  const auto winners = std::make_shared<Winners<wheels::DragonTigerLog>>(
      player, std::vector<Stack>{{703004}, {804201, 10}, {801053, 3}, {701002, 88}});
  // Refers to the entry in the character's map, not to a local variable, so the handlers can go on
  // using it after this function has returned.
  int& drawn = player.character.grown["dragon and tiger"][0];
  // Draws 0 to 3 come from the first pool, 4 and 5 from the second. A count of 8 would begin again
  // with the first, but drawing ends at 6.
  const auto pool = [&drawn] { return drawn % 8 < 4 ? 1 : 2; };
  const auto tell = [&player, &drawn, pool, winners] {
    constexpr int dragons = 6, tigers = 8, recharged = 3200;
    wheels::DragonTigerTickets tickets;
    // Each draw uses up a ticket of both kinds: after 6 draws, no dragon ticket and 2 tiger
    // tickets are left.
    tickets.set_ndragonticket(std::max(0, dragons - drawn));
    tickets.set_ntigerticket(std::max(0, tigers - drawn));
    tickets.set_ndtdayget(dragons);
    tickets.set_nttdayget(tigers);
    tickets.set_ndayyb(recharged);
    tickets.set_nitemtype(pool());
    player.reply(tickets);
    winners->tell();
  };
  tell();
  player.on<wheels::QueryDragonTiger>([tell](const auto&) { tell(); });
  player.on<wheels::DrawDragonTiger>([&player, &drawn, pool, tell, winners](const auto&) {
    constexpr int perPool = 12, enough = 6;
    const bool opening = menuOf(player.character.grown["activity"][0]) == ActivityMenu::DragonTiger_Open;
    wheels::DragonTigerDrawn answer;
    if (drawn < enough) {
      // The first pool has prizes 1 to 12, the second 13 to 24: a 5 in the second is 17. The pool
      // must be asked before `drawn` rises, or the fourth draw would already use the second one.
      answer.set_prize(randomNumber(1, perPool) + (pool() - 1) * perPool);
      const Stack prize =
          stackOf((opening ? mydb_dragonxtight2_tbl : mydb_dragonxtight_tbl)[answer.prize()]["道具"]);
      ++drawn;
      reward(player, {prize});
      winners->add(prize);
    }
    player.reply(answer);
    tell();
  });
}};

// --- The appraisal
class Appraiser {
 public:
  explicit Appraiser(Player& player) : player(player) { tell(); }

  void appraise(int times) {
    const std::vector<TableRow>& entries = entriesOf(3801);
    // One appraisal costs the first key of the entry, ten cost the second. Without an entry, the
    // price is 0.
    const int price = entries.empty() ? 0 : int(entries[0][times == 1 ? "关键字1|key1" : "关键字2|key2"]);
    // Ten are made all together or not at all: with 7 chances left, a request for ten draws
    // nothing and spends nothing.
    if (left() >= times && spend(player, {{ingots, price}})) {
      wheels::Appraised answer;
      for (int i = 0; i < times; ++i) draw(*answer.add_prizes());
      player.reply(answer);
    }
    tell();
  }
  void tell() {
    wheels::Appraisal state;
    state.set_nplaytime(left());
    state.set_nluck(kept[luck]);
    state.set_ntotaltime(before + kept[made]);
    for (const TableRow tier : mydb_xunlongjianbao_tbl)
      if (tier["类型"] == 2 && before + kept[made] >= tier["点数"]) state.add_accumaward(tier.key());
    player.reply(state);
  }

 private:
  static constexpr int before = 24, chances = 25, full = 100;
  int left() { return chances - kept[made]; }
  void draw(wheels::Appraised::Prize& prize) {
    // Counted first, because the tiers below are compared with a total that includes this draw.
    ++kept[made];
    // From zero, luck fills up after 12 draws at the earliest (11 x 9 is only 99) and 25 at the
    // latest (25 x 4 = 100). Then row 1 is the prize and luck starts again at 0.
    kept[luck] += randomNumber(4, 9);
    const bool lucky = kept[luck] >= full;
    if (lucky) kept[luck] = 0;
    const TableRow row = mydb_xunlongjianbao_tbl[lucky ? 1 : randomNumber(2, 8)];
    prize.set_itemid(row["物品ID"]);
    prize.set_count(row["数量"]);
    prize.set_lucky(lucky);
    std::vector<Stack> things{{row["物品ID"], row["数量"]}};
    // The comparison is for equality, so a tier is given just by the draw that reaches it: one at
    // 30 points comes with the sixth draw, 24 + 6. In tell(), every tier reached so far is listed
    // instead.
    for (const TableRow tier : mydb_xunlongjianbao_tbl)
      if (tier["类型"] == 2 && tier["点数"] == before + kept[made])
        things.push_back({tier["物品ID"], tier["数量"]});
    reward(player, things);
  }

  Player& player;
  enum { made, luck };
  std::map<int, int>& kept = player.character.grown["appraisal"];
};

const Feature appraisalOf{[](Player& player) {
  const auto appraiser = std::make_shared<Appraiser>(player);
  player.on<wheels::QueryAppraisal>([appraiser](const auto&) { appraiser->tell(); });
  player.on<wheels::Appraise>(
      [appraiser](const auto& request) { appraiser->appraise(request.kind() == 2 ? 10 : 1); });
}};

}  // namespace
