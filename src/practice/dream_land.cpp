// The drunken dream of the practice world.
#include <algorithm>

#include "base/globals.h"
#include "base/server_clock.h"
#include "base/tables.h"
#include "engine/change.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/today.h"
#include "world/map.h"

namespace {

// Runs the four dream floors, on consecutive maps from `entrance` on. Kills there bring essence,
// increased by drunkenness and limited per floor and day, and a timer watches which bosses are
// alive. The handlers at the end share one DreamLand and turn requests and the player's events
// into calls on it. Essence found and drunkenness belong to the day and are looked up at each use,
// while the activation is kept for good. Most actions check isDreaming() first, because the events
// also come from fights elsewhere.
constexpr int entrance = 1231, floors = 4, essencePerKill = 15, capacity = 100;
const Table mydb_zuijiumengjing_tbl{"zuijiumengjing"};

class DreamLand {
 public:
  explicit DreamLand(Player& player) : player(player) {
    // A veteran begins with essence, as if the hero had already been here today.
    if (kept.try_emplace(active, 0).second && player.character.veteran) found().insert({{1, 120}, {2, 45}});
    eachDay(player, [this] { tell(); });
  }

  Refusal enter(const logic::QueryDreamLand& query) {
    const int floor = query.floor();
    if (query.leave()) {
      wakeUp();
      return Refusal::none;
    }
    if (floor < 0 || floor >= floors) return Refusal::notPossible;
    player.takenTo(entrance + floor, entranceOf(entrance + floor));
    return Refusal::none;
  }
  void wakeUp() {
    const TableRow map = mydb_mapinfo_tbl[player.at.mapId];
    // The map itself names where its visitors wake up. Outside the dream this does nothing, so it
    // may be called without a check.
    if (isDreaming()) player.takenTo(map["ResurPointMapID"], {map["ResurPointX"], map["ResurPointY"]});
  }

  void activate() {
    kept[active] = 1;
    // Raises drunkenness to 60 but doesn't add to it: 20 becomes 60, while 75 stays 75.
    drunkenness() = std::max(drunkenness(), 60);
    tell();
  }
  void drink(int wines) {
    drunkenness() = std::min(capacity, drunkenness() + wines * static_cast<int>(globalValue(Global::drunkennessPerWine)));
    tell();
  }

  void countKill() {
    if (!isDreaming()) return;
    const int floor = player.at.mapId - entrance, most = mydb_zuijiumengjing_tbl[floor]["每日获取资源上限"];
    // At 60 percent a kill brings 15 * 160 / 100 = 24 essence, rounded down where needed. The rest
    // of the floor's daily limit caps it, so with 10 left the hero gets 10.
    const int more = std::min(essencePerKill * (100 + drunkenness()) / 100, most - found()[floor]);
    if (more > 0) {
      found()[floor] += more;
      reward(player, {{soul, more}});
      tell();
    }
    // Told even when the limit is reached, since the kill may have been a boss and changed the
    // number on this floor.
    tellHere();
  }
  void tellHere() {
    if (!isDreaming()) return;
    logic::DreamLandBosses told;
    describe(*told.mutable_here(), player.at.mapId);
    player.reply(told);
  }
  // Tells the client when the number of living bosses has changed. They come again after a while.
  void watch() {
    if (!isDreaming()) return;
    int now = 0;
    for (int floor = 0; floor < floors; ++floor) {
      logic::DreamLandBosses::Floor bosses;
      describe(bosses, entrance + floor);
      now += bosses.bossnum();
    }
    // Compares the sum over the four floors with the last one, so the client hears of changes and
    // not of every tick.
    if (!changeTo(alive, now)) return;
    tellHere();
    tellBosses();
  }
  void tellBosses() {
    logic::DreamLandBosses told;
    // Lists the two middle floors, 1 and 2; the hero's own floor is told by tellHere().
    for (int floor = 1; floor < 3; ++floor) describe(*told.add_floors(), entrance + floor);
    player.reply(told);
  }

 private:
  bool isDreaming() const { return player.at.mapId >= entrance && player.at.mapId < entrance + floors; }

  void describe(logic::DreamLandBosses::Floor& floor, int mapId) {
    double next = 0;
    int there = 0;
    for (const TableRow row : mydb_monster_tbl) {
      if (row["MapID"] != mapId) continue;
      const auto known = player.bossesComeAt.find(row.key());
      // A boss without an entry has no return time to wait for and counts as present. With waits
      // of 0, 40 and 90 seconds, one boss is there and the next is due in 40.
      const double wait = known == player.bossesComeAt.end() ? 0 : known->second - runTime();
      if (wait <= 0) ++there;
      else if (next == 0 || wait < next) next = wait;
    }
    floor.set_bossnum(there);
    if (next > 0) floor.set_refreshtime(server.time() + static_cast<std::int64_t>(next));
  }
  void tell() {
    logic::SevenSouls souls;
    souls.set_bactived(kept[active]);
    souls.set_curdrunkval(drunkenness());
    souls.set_curwinemax(capacity);
    for (int floor = 0; floor < floors; ++floor) souls.add_floordailygot(found()[floor]);
    player.reply(souls);
  }

  Player& player;
  int alive = 0;  // living bosses on all floors
  enum { active };
  std::map<int, int>& kept = player.character.grown["dream land"];
  std::map<int, int>& found() { return doneToday(player.character, "dream land"); }  // essence, by floor
  int& drunkenness() { return doneToday(player.character, "wine")[0]; }              // in percent; gone the next day
};

const Feature dreams{[](Player& player) {
  const auto land = std::make_shared<DreamLand>(player);
  player.on<logic::QueryDreamLand>([land](const logic::QueryDreamLand& query) { return land->enter(query); });
  player.on<logic::LeaveCrossServerEvent>([land, &player](const logic::LeaveCrossServerEvent& request) {
    // Raised first, so that other features can take the hero out of their own maps. By then he may
    // have been moved, and wakeUp() checks where he is.
    player.leavesWar(request.type());
    if (player.instance) arenaOf(player).leave();
    else land->wakeUp();
  });
  player.on<logic::pbQuerySevenSoulOpt>([land](const logic::pbQuerySevenSoulOpt&) { land->activate(); });
  player.on<logic::QueryDreamLandBosses>([land](const logic::QueryDreamLandBosses&) { land->tellBosses(); });
  player.listen(player.drinks, [land](int wines) { land->drink(wines); });
  player.listen(player.entersMap, [land] { land->tellHere(); });
  player.every(1, [land] { land->watch(); });
  player.listen(player.slays, [land](int) { land->countKill(); });
}};

}  // namespace
