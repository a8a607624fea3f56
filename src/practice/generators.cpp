#include "state/generators.h"

#include <algorithm>

#include "base/server_clock.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/dungeons.pb.h"

namespace {

// Kept of each: its level, and when its store was last empty.
class Generators {
 public:
  explicit Generators(Player& player) : player(player), kept(player.character.grown["generators"]) {
    constexpr int hours = 3600;
    if (kept.empty()) kept = {{0, 12}, {1, 8}, {2, now() - 3 * hours}, {3, now() - 2 * hours}};
  }

  void tell() {
    dungeons::stNineWallAndTree told;
    told.set_walllev(kept[nineDragonWall]);
    told.set_wallgoldcur(storeOf(nineDragonWall));
    told.set_conditionvalue(24);
    told.set_treelev(kept[spiritTree]);
    told.set_treeexp(storeOf(spiritTree));
    told.set_treeconvalue(12);
    player.reply(told);
  }

  void raise(Generator kind, bool forIngots) {
    enum { done, notYet, closed, ingotsShort, highest };
    const int level = kept[kind];
    const TableRow row = generatorRow(kind, level);
    constexpr int price = 9, condition = 12, ingots = 701002;
    const int progress = kind == nineDragonWall ? 24 : 12;
    int code = done;
    if (!generatorRow(kind, level + 1)) code = highest;
    else if (forIngots && charge(player, {{ingots, row[price]}}) != Refusal::none) code = ingotsShort;
    else if (!forIngots && progress < row[condition]) code = notYet;
    if (code == done) {
      ++kept[kind];
      if (kind == nineDragonWall) kept[2 + kind] = 0;  // it is full at once
    }
    dungeons::stQueryGradeWall_Ret answer;
    answer.set_thecode(code);
    answer.set_iswall(kind == nineDragonWall);
    player.reply(answer);
  }

  void claim(Generator kind) {
    constexpr int gold = 701001, experience = 701003;
    const int store = storeOf(kind);
    kept[2 + kind] = now();
    if (store > 0) reward(player, {{kind == nineDragonWall ? gold : experience, store}});
    dungeons::stQueryPrizeNineWallRet answer;
    answer.set_thecode(store > 0 ? 0 : 1);
    answer.set_iswall(kind == nineDragonWall);
    player.reply(answer);
  }

 private:
  static int now() { return static_cast<int>(server.time()); }
  int storeOf(Generator kind) {
    const std::int64_t minutes = (now() - kept[2 + kind]) / 60;
    return static_cast<int>(std::min(minutes * rateOf(kind, kept[kind]), capacityOf(kind, kept[kind])));
  }

  Player& player;
  std::map<int, int>& kept;
};

const Feature generators{[](Player& player) {
  const auto own = std::make_shared<Generators>(player);
  player.on<dungeons::QueryGenerators>([own](const auto&) { own->tell(); });
  player.on<dungeons::stQueryGradeWall>([own](const dungeons::stQueryGradeWall& request) {
    own->raise(request.iswall() ? nineDragonWall : spiritTree, request.isyb());
  });
  player.on<dungeons::stQueryPrizeNineWall>([own](const dungeons::stQueryPrizeNineWall& request) {
    own->claim(request.iswall() ? nineDragonWall : spiritTree);
  });
}};

}  // namespace
