/*
 * Runs two stores that fill with time, one with gold and one with experience, until they are
 * claimed or reach their capacity. No timer adds to them: the content is worked out on demand from
 * the moment the store was last empty, the present level and the hero. A level is raised either
 * for ingots or by meeting the condition in the table's row. Changes of that progress are noticed
 * through `watch`, and the client is told only when the numbers differ from those it was last
 * sent.
 */
#include "state/generators.h"

#include <algorithm>

#include "base/server_clock.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/daily_tasks.h"
#include "practice/growing.h"
#include "practice/money.h"
#include "practice/player.h"
#include "proto/dungeons.pb.h"
#include "state/amounts.h"
#include "state/companions.h"

namespace {

// The nine-dragon wall and the spirit tree, which fill a store with gold and experience. `kept` holds their levels, and when each
// store was last empty.
class Generators {
 public:
  explicit Generators(Player& player) : player(player), kept(player.character.grown["generators"]) {
    constexpr int hours = 3600;
    // Keys 0 and 1 are the levels of wall and tree, 2 and 3 the moments of their stores, hence `2
    // + kind` elsewhere. A veteran finds three and two hours' worth waiting.
    if (kept.empty() && player.character.veteran) kept = {{0, 13}, {1, 8}, {2, now() - 3 * hours}, {3, now() - 2 * hours}};
    if (kept.empty()) kept = {{0, 1}, {1, 1}, {2, now()}, {3, now()}};
  }

  void tell() {
    // Remembered before sending, so that `tellProgress` stays quiet until something changes again.
    known = {progressOf(nineDragonWall), progressOf(spiritTree)};
    dungeons::stNineWallAndTree told;
    told.set_walllev(kept[nineDragonWall]);
    told.set_wallgoldcur(storeOf(nineDragonWall));
    told.set_conditionvalue(known[nineDragonWall]);
    told.set_treelev(kept[spiritTree]);
    told.set_treeexp(storeOf(spiritTree));
    told.set_treeconvalue(known[spiritTree]);
    player.reply(told);
  }
  void tellProgress() {
    if (known != std::array{progressOf(nineDragonWall), progressOf(spiritTree)}) tell();
  }

  void raise(Generator kind, bool forIngots) {
    // A raised wall is full at once. Gold that is still in its store would be lost, so the player learns why he can't claim it.
    if (kind == nineDragonWall && storeOf(kind) > 0) return claim(kind);
    // These values are sent to the client as they are, so their order must stay: `ingotsShort` is
    // 3 and `highest` is 4.
    enum { done, notYet, closed, ingotsShort, highest };
    const int level = kept[kind];
    // The row of the present level holds the price and the condition for leaving it.
    const TableRow row = generatorRow(kind, level);
    constexpr int price = 9, condition = 12;
    int code = done;
    // The highest level is ruled out first, as the next branch already takes the ingots. Paying
    // with ingots skips the condition; meeting the condition costs nothing.
    if (!generatorRow(kind, level + 1)) code = highest;
    else if (forIngots && charge(player, {{ingots, row[price]}}) != Refusal::none) code = ingotsShort;
    else if (!forIngots && progressOf(kind) < row[condition]) code = notYet;
    if (code == done) {
      ++kept[kind];
      // Counted from moment 0, the minutes are so many that `storeOf` gives the capacity. The tree
      // keeps its moment, so the time already gathered counts at the new level's rate.
      if (kind == nineDragonWall) kept[2 + kind] = 0;  // it is full at once
      tell();
    }
    dungeons::stQueryGradeWall_Ret answer;
    answer.set_thecode(code);
    answer.set_iswall(kind == nineDragonWall);
    player.reply(answer);
  }

  void claim(Generator kind) {
    enum { done, nothingThere, tooMuchGold };
    constexpr std::int64_t mostGold = 2'000'000'000;
    const std::int64_t store = storeOf(kind);
    // The limit is for gold alone. With 1,900,000,000 in hand, a store of 200,000,000 is refused
    // whole and stays where it is.
    const bool isTooMuch = kind == nineDragonWall && sumOf(player.character.gold, store) > mostGold;
    const int code = store <= 0 ? nothingThere : isTooMuch ? tooMuchGold : done;
    if (code == done) {
      // Filling starts again from now, so the seconds of an unfinished minute are lost.
      kept[2 + kind] = now();
      reward(player, {{kind == nineDragonWall ? gold : experience, store}});
      if (kind == spiritTree) doesTask(DailyTask::spiritTree);
    }
    tell();
    dungeons::stQueryPrizeNineWallRet answer;
    answer.set_thecode(code);
    answer.set_iswall(kind == nineDragonWall);
    player.reply(answer);
  }

 private:
  static std::uint32_t now() { return static_cast<std::uint32_t>(server.time()); }
  std::int64_t storeOf(Generator kind) {
    std::uint32_t& since = asMoment(kept[2 + kind]);
    // `since` refers to the saved entry, so this also corrects it for later. Without it, the
    // unsigned subtraction below would wrap round to an enormous time.
    since = std::min(since, now());  // the device's clock was ahead
    const std::int64_t minutes = (now() - since) / 60;
    const TableRow hero = exp_table_index(player.character.level, player.character.job);
    // Whole minutes count: 330 seconds are 5 minutes, which at a rate of 200 give 1000, or 900 if
    // that is the capacity.
    return std::min(minutes * rateOf(kind, kept[kind], hero), capacityOf(kind, kept[kind], hero));
  }

  // Returns the progress towards the condition of the next level.
  int progressOf(Generator kind) {
    const TableRow row = generatorRow(kind, kept[kind]);
    enum { dragonVeins = 5, mountLevel, pieceWorn };
    switch (int(row["功能代号"])) {
      case dragonVeins: return player.character.dragonVeins;
      case mountLevel: return levelIn(player.character, mounts);
      case pieceWorn: {
        // The wanted piece depends on the job. It sets the position and the lowest level that
        // count: if it needs level 40, a worn piece for level 50 counts and one for level 30
        // doesn't.
        const TableRow wanted = mydb_item_equip_tbl[itemToWear(row, player.character.job)];
        const int position = wanted["装备部位|nEquipPos"], level = wanted["需求等级|nNeedLev"];
        return static_cast<int>(std::ranges::count_if(player.character.items, [=](const auto& entry) {
          const TableRow piece = mydb_item_equip_tbl[entry.second.dwBaseID];
          return entry.second.btLocation == LocationType::EQUIP && piece["装备部位|nEquipPos"] == position &&
                 piece["需求等级|nNeedLev"] >= level;  // this piece, or one for higher levels
        }));
      }
      // A condition with any other code shows no progress, so such a level can be raised for
      // ingots unless its condition is 0 or less.
      default: return 0;
    }
  }

  Player& player;
  std::map<int, int>& kept;
  std::array<int, 2> known{};  // the progress that the client knows
};

const Feature generators{[](Player& player) {
  const auto own = std::make_shared<Generators>(player);
  player.on<dungeons::QueryGenerators>([own](const auto&) { own->tell(); });
  watch(player, [own] { own->tellProgress(); });
  player.on<dungeons::stQueryGradeWall>([own](const dungeons::stQueryGradeWall& request) {
    own->raise(request.iswall() ? nineDragonWall : spiritTree, request.isyb());
  });
  player.on<dungeons::stQueryPrizeNineWall>(
      [own](const dungeons::stQueryPrizeNineWall& request) { own->claim(request.iswall() ? nineDragonWall : spiritTree); });
}};

}  // namespace
