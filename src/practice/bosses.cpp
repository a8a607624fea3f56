// Where the bosses of the practice world are, and how the hero is taken to them.
#include "state/bosses.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/random.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/bosses.h"
#include "practice/daily_tasks.h"
#include "practice/fellows.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "practice/spoils.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "proto/shop.pb.h"
#include "state/dungeons.h"
#include "world/map.h"

namespace {

// Bosses that are away when a character first comes, as if other players had slain them, and the minutes until they come again.
struct Absence {
  int boss, minutes;
};
constexpr Absence absent[] = {{30302, 4}, {30312, 7},  {30324, 12}, {30325, 12}, {30326, 12}, {30352, 3},
                              {30372, 9}, {32102, 13}, {32113, 2},  {32121, 26}, {32133, 5},  {32142, 41}};
constexpr int restAfterTransfer = 30;  // seconds
constexpr int shamRooms = 2;           // a flag of bosses that wait for this hero in a room of their own
constexpr int prizesPerDay = 3;        // of the illusion realm
constexpr double never = std::numeric_limits<double>::infinity();

class BossLairs {
 public:
  explicit BossLairs(Player& player)
      : player(player), kept(player.character.grown["bosses"]), sacrifices(player.character.grown["sacrifices"]) {
    const auto now = static_cast<std::uint32_t>(server.time());
    if (kept.empty())
      for (const auto& [boss, minutes] : absent) kept[boss] = now + minutes * 60;
    constexpr int longest = 60 * 60;  // the device's clock may have been ahead
    for (const auto& [boss, comesAt] : kept)
      if (bossKind(boss) != guildBoss)  // these only come when they are called
        player.bossesComeAt.try_emplace(boss, runTime() + std::min(static_cast<int>(comesAt - now), longest));
    feedAncientOnes(0);
  }

  void tell(const logic::BossRequest& asked) {
    logic::BossStates states;
    for (const TableRow row : mydb_boss_tbl) {
      const int id = row.key();
      logic::BossStates::Boss& boss = *states.add_bosses();
      boss.set_dwmonid(id);
      boss.set_dwtype(bossKind(id));
      boss.set_dwtime(secondsUntil(player.bossesComeAt, id));
      boss.set_ncd(secondsUntil(restsUntil, id));
      if (bossKind(id) == ancientBoss) (*states.mutable_sacrifices())[id] = sacrifices[id];
    }
    *states.mutable_asked() = asked;
    states.set_ncopylog(~0U ^ (visitedShamRoom() ? 0 : shamRooms));
    states.set_paybossprizelimit(prizesPerDay - prizesHad());
    player.reply(states);
  }

  // Every slain monster feeds the ancient bosses. They wake when there have been enough, and sleep again once they are slain.
  void countKill(int monster) {
    if (monster == hurt) hurt = 0;
    if (bossKind(monster) == illusionBoss && dealt[monster][player.hero.fullname()] > 0 && prizesHad() < prizesPerDay) {
      ++prizesHad();
      reward(player, {{GRT_MERIT, 5000}});
    }
    dealt.erase(monster);
    if (bossKind(monster) == ancientBoss) {
      sacrifices[monster] = 0;
      player.bossesComeAt.erase(monster);
    } else {
      if (player.bossesComeAt.contains(monster)) remember(monster);
      feedAncientOnes(1);
    }
    tellQuietly();
  }

  Refusal take(const logic::GoToBoss& request) {
    const int target = request.target();
    if (hasFloors(request.kind())) {
      for (const TableRow row : mydb_boss_tbl)
        if (row["BOSS类型|btBossType"] == request.kind() && row["层数"] == target) {
          const bool isThere = player.at.mapId == row["所在地图|boss_map_id"];  // then the hero has paid
          const Refusal refusal = isThere ? Refusal::none : payForFloor(row);
          if (refusal == Refusal::none) takeTo(row);
          return refusal;
        }
      return Refusal::notThere;
    }
    const TableRow row = mydb_boss_tbl[target];
    if (!row) return Refusal::notThere;
    if (request.kind() == 0) {
      visitedShamRoom() = 1;
      player.bossesComeAt.erase(target);
    }
    restsUntil[target] = runTime() + restAfterTransfer;
    takeTo(row, request.kind() == 0);
    tellQuietly();
    return Refusal::none;
  }

  void leave() {
    const TableRow map = mydb_mapinfo_tbl[player.at.mapId];
    if (lair) player.takenTo(map["ResurPointMapID"], MapCell{map["ResurPointX"], map["ResurPointY"]});
  }
  // On a floor of the illusion realm or the dark hall, the hero is at its boss at once, whichever way the hero came.
  void entered() {
    lair = hurt = 0;
    dealt.clear();  // the monsters of the map are new, too
    staysUntil = never;
    player.isInShamRoom = false;
    for (const TableRow row : mydb_boss_tbl)
      if (hasFloors(bossKind(row.key())) && row["所在地图|boss_map_id"] == player.at.mapId) return comeTo(row, false);
  }
  // Elsewhere, a hero on foot comes to a boss by standing near it or by hurting it from afar, and leaves it by going out of its
  // sight.
  void walked() {
    constexpr int near = 3, sight = 16;
    if (player.instance || hasOwnMap(lair)) return;
    const bool sees = lair && stepsTo(lair) <= sight;
    const bool leaves = std::exchange(seesIt, sees) && !sees;
    if (!sees || !isThere(lair))
      for (const TableRow row : mydb_boss_tbl) {
        const int kind = bossKind(row.key());
        if (row["所在地图|boss_map_id"] == player.at.mapId && kind != guildBoss && kind != demonHallBoss &&
            stepsTo(row.key()) <= (row.key() == hurt ? sight : near) && isThere(row.key()))
          return comeTo(row, false);
      }
    if (!leaves) return;
    lair = 0;
    player.isInShamRoom = false;
    player.reply(logic::OnBossMap());
  }

  // Tells the damage that the hero and each other player have dealt to the boss that the hero fights.
  void countWound(int monster, const Blow& blow) {
    if (!mydb_boss_tbl.has(monster)) return;
    const Fellow* const fellow = fellows.find(blow.attacker);
    const std::string own = player.hero.fullname();
    std::map<std::string, std::int64_t>& all = dealt[monster];
    all[fellow ? utf2asc(fellow->who->name) : own] += blow.damage;
    if (!fellow || !hurt) hurt = monster;
    if (monster != hurt) return;
    logic::BossDamage told;
    const auto describe = [](logic::BossDamage::Player& player, const std::string& name, std::int64_t damage) {
      player.set_szname(name);
      player.set_damage(damage);
    };
    describe(*told.mutable_myinfo(), own, all[own]);
    for (const auto& [name, damage] : all)
      if (damage > 0) describe(*told.add_infos(), name, damage);
    told.set_bossid(monster);
    player.reply(told);
  }

  Refusal challenge(const logic::ChallengeBoss& request) {
    constexpr int sweep = 2;
    const TableRow row = mydb_boss_tbl[request.monster()];
    if (!row || secondsUntil(player.bossesComeAt, request.monster()) > 0) return Refusal::notThere;
    if (request.mode() != sweep) {
      takeTo(row);
      return Refusal::none;
    }
    const int boss = request.monster(), level = mydb_monster_tbl[boss]["Level"];
    std::vector<Stack> things = leavingsOf(player, boss, level);
    things.push_back({experience, experienceOf(player, boss, level)});
    reward(player, things);
    player.bossesComeAt[boss] = runTime() + restOf(boss);
    remember(boss);
    tellQuietly();
    return Refusal::none;
  }

  // Calls a boss with a token. The first request draws the boss. The hero can then go to any place, where the second request
  // takes the token and lets the boss appear.
  Refusal call(const logic::stQueryCallBoss& query) {
    if (player.instance) return Refusal::notPossible;  // the boss would leave nothing there
    const auto token = player.character.items.find(query.i64itemid());
    if (token == player.character.items.end()) return Refusal::itemsShort;
    const int item = token->second.dwBaseID;
    constexpr const char* columns[] = {"召唤boss_战", "召唤boss_法", "召唤boss_道"};
    const Pieces bosses = Split(mydb_item_base_tbl[item][columns[player.character.job]], "|");
    int& boss = called()[item];
    if (query.bentercall()) {
      if (!boss) return Refusal::notPossible;
      const Refusal refusal = charge(player, {{item}});
      if (refusal == Refusal::none) player.monsterAppears(std::exchange(boss, 0), player.at.cell, 1);
      return refusal;
    }
    if (!std::count(bosses.begin(), bosses.end(), boss)) boss = bosses.empty() ? 0 : int(anyOf(bosses));
    logic::BossDrawn drawn;
    drawn.set_boss(boss);
    player.reply(drawn);
    return Refusal::none;
  }
  // Within a map, the monsters that have come for the hero stay.
  void move(const shop::MoveTo& request) {
    const TableRow map = mydb_mapinfo_tbl[player.at.mapId];
    const MapCell cell{request.x(), request.y()};
    if (!request.has_mapid()) {
      player.takenTo(map["ResurPointMapID"], MapCell{map["ResurPointX"], map["ResurPointY"]});
    } else if (request.mapid() == player.at.mapId) {
      const MapCell usual = entranceOf(player.at.mapId);
      player.at.cell = player.at.grid.free(cell) ? cell : usual;
      player.moves(player.hero.id(), {player.at.cell});
      player.walks();
    }
  }

  // A personal boss is fought against time.
  void watchTime() {
    if (runTime() >= staysUntil) leave();
  }

  // Tells the client which bosses have come again.
  void announce() {
    const double now = runTime();
    for (const auto& [boss, comesAt] : player.bossesComeAt) {
      if (comesAt < announcedAt || comesAt >= now || !mydb_boss_tbl.has(boss)) continue;
      dungeons::BossComes told;
      told.set_boss(boss);
      player.reply(told);
    }
    announcedAt = now;
  }

  void tellQuietly() {
    logic::BossRequest quiet;
    quiet.set_nopanel(true);
    tell(quiet);
  }

 private:
  static bool hasFloors(int kind) { return kind == illusionBoss || kind == darkHallBoss; }
  // Whether the boss has a map to itself, where the hero can't walk away to hunt other monsters.
  static bool hasOwnMap(int boss) { return hasFloors(bossKind(boss)) || bossKind(boss) == personalBoss; }
  // The illusion realm takes vouchers, and ingots for missing ones. The dark hall's price is taken by its gatekeepers instead.
  Refusal payForFloor(const TableRow& row) {
    if (bossKind(row.key()) == darkHallBoss) return Refusal::none;
    const int floor = row["层数"];
    const Pieces cost = Split(bosshuanjing_tbl_index(row.key())["进入消耗物品"], "-");
    const int voucher = cost[0], needed = cost[1];
    const int has = static_cast<int>(std::min<std::int64_t>(needed, held(player.character, voucher)));
    return charge(player, {{voucher, has}, {ingots, static_cast<int>(voucherPrice(floor) * (needed - has))}});
  }
  void feedAncientOnes(int monsters) {
    const double now = monsters ? runTime() : 0;  // those that have woken before the login aren't announced again
    for (const TableRow row : mydb_boss_tbl)
      if (bossKind(row.key()) == ancientBoss && (sacrifices[row.key()] += monsters) >= row["献祭怪物数量"])
        player.bossesComeAt.try_emplace(row.key(), now);
  }
  void remember(int boss) { kept[boss] = static_cast<std::uint32_t>(server.time()) + secondsUntil(player.bossesComeAt, boss); }
  static int secondsUntil(const std::map<int, double>& times, int boss) {
    const auto time = times.find(boss);
    return time == times.end() ? 0 : static_cast<int>(std::ceil(std::max(time->second - runTime(), 0.)));
  }
  int stepsTo(int boss) const {
    const TableRow row = mydb_boss_tbl[boss];
    return steps(player.at.cell, {row["PointX"], row["PointY"]});
  }
  bool isThere(int boss) const {
    const bool isCalled = bossKind(boss) != ancientBoss || player.bossesComeAt.contains(boss);
    return isCalled && secondsUntil(player.bossesComeAt, boss) == 0;
  }
  void takeTo(const TableRow& row, bool inShamRoom = false) {
    if (inShamRoom)  // nothing but the boss is there
      player.takenTo(row["所在地图|boss_map_id"], MapCell{row["PointX"], row["PointY"]});
    else if (player.hero.viplevel() >= 3) player.takenTo(row["传送地图id"], MapCell{row["传送X坐标"], row["传送Y坐标"]});
    else player.takenTo(row["VIP不足传送地图"], MapCell{row["VIP不足传送X坐标"], row["VIP不足传送Y"]});
    if (!lair) comeTo(row, inShamRoom);
  }
  void comeTo(const TableRow& row, bool inShamRoom) {
    lair = row.key();
    seesIt = false;
    if (bossKind(lair) == personalBoss)
      staysUntil = runTime() + mydb_instanceinfo_tbl[row["个人BOSS副本编号|BossInst"]]["副本时间|TimeLong"] / 1000;
    player.isInShamRoom = inShamRoom;
    logic::OnBossMap told;
    told.set_kind(bossKind(lair));
    told.set_boss(lair);
    told.set_floor(row["层数"]);
    told.set_shamroom(inShamRoom);
    player.reply(told);
    if (told.kind() == fieldBoss) doesTask(DailyTask::worldBoss);
    constexpr int rivals = 3;
    const bool ranksDamage = hasFloors(told.kind()) || told.kind() == darkBoss;
    if (ranksDamage && !inShamRoom && fellows.empty()) fellows.join(strangers(player, rivals));
  }

  Player& player;
  std::map<int, int>& kept;        // when slain bosses come again, in seconds since 1970
  std::map<int, int>& sacrifices;  // monsters slain for each ancient boss
  std::map<int, double> restsUntil;
  std::map<int, int>& called() { return player.character.grown["called boss"]; }  // by token, until it appears
  int& visitedShamRoom() { return doneToday(player.character, "sham room")[0]; }
  int& prizesHad() { return doneToday(player.character, "boss prizes")[0]; }
  int lair = 0;  // the boss to which the hero has come; 0: none
  bool seesIt = false;
  double staysUntil = never;
  int hurt = 0;
  std::map<int, std::map<std::string, std::int64_t>> dealt;  // to each boss, by the names of the players
  Fellows& fellows = fellowsOf(player);
  double announcedAt = runTime();
};

const Feature bosses{[](Player& player) {
  const auto lairs = std::make_shared<BossLairs>(player);
  player.on<logic::BossRequest>([lairs](const logic::BossRequest& asked) { lairs->tell(asked); });
  player.on<logic::GoToBoss>([lairs](const logic::GoToBoss& request) { return lairs->take(request); });
  player.on<logic::GoToMainCity>([lairs](const logic::GoToMainCity&) { lairs->leave(); });
  player.listen(player.entersMap, [lairs] { lairs->entered(); });
  player.listen(player.walks, [lairs] { lairs->walked(); });
  player.listen(player.wounds, [lairs](int monster, const Blow& blow) { lairs->countWound(monster, blow); });
  player.on<logic::stQueryCallBoss>([lairs](const logic::stQueryCallBoss& query) { return lairs->call(query); });
  player.on<shop::MoveTo>([lairs](const shop::MoveTo& request) { lairs->move(request); });
  player.on<logic::ChallengeBoss>([lairs](const logic::ChallengeBoss& request) { return lairs->challenge(request); });
  // Waits until the client knows its hero.
  player.every(0.1, [lairs, &player] {
    eachDay(player, [lairs] { lairs->tellQuietly(); });
    return false;
  });
  player.listen(player.slays, [lairs](int monster) { lairs->countKill(monster); });
  player.every(1, [lairs] {
    lairs->announce();
    lairs->watchTime();
    lairs->walked();  // the hero may have flown instead
  });
}};

}  // namespace
