#include "practice/arena.h"

#include <algorithm>

#include "base/tables.h"
#include "base/text.h"
#include "practice/fellows.h"
#include "proto/dungeons.pb.h"
#include "proto/fight.pb.h"
#include "state/dungeons.h"
#include "state/instance_maps.h"
#include "state/known_maps.h"
#include "world/map.h"

namespace {

// The monsters of each map: three kinds, and a boss. Maps that aren't listed have those of the first entry.
struct Dwellers {
  int map, kinds[3], boss;
};
constexpr Dwellers dwellers[] = {{2002, {31101, 31102, 31103}, 31111},
                                 {2001, {31001, 31002, 31003}, 31011},
                                 {2003, {31001, 31102, 31003}, 31111},
                                 {2004, {805101, 805102, 805103}, 31111},
                                 {2740, {31001, 31102, 31103}, 31111}};

const Feature arena{[](Player& player) { arenaOf(player); }};

}  // namespace

// Features join in no certain order, so the first one that needs the arena creates it.
Arena& arenaOf(Player& player) {
  if (!player.arena) player.arena = std::make_shared<Arena>(player);
  return *player.arena;
}

// Returns where the hero goes from a map. If the table lacks the map, the main city decides.
Arena::Home Arena::townOf(int map) {
  constexpr int town = maps::mainCity;
  const TableRow here = mydb_mapinfo_tbl[map], row = here ? here : mydb_mapinfo_tbl[town];
  return {row["ResurPointMapID"], {row["ResurPointX"], row["ResurPointY"]}};
}

Arena::Arena(Player& player) : player(player) {
  player.listen(player.slays, [this](int monster) { countKill(monster); });
  player.listen(player.falls, [this] { countDeath(); });
  player.every(0.5, [this] { pass(); });
  player.on<fight::LeaveInstance>([this](const auto&) { leave(); });
  player.on<logic::IntroOver>([this](const auto&) {
    if (fighting && wave == 0) waveComesAt = runTime() + 0.5;
  });
}

void Arena::begin(Battle wanted) {
  const bool isAnothers = battle.left.target_type() != wanted.left.target_type();
  if (player.instance && isAnothers) leave();  // tells the other feature
  if (!player.instance) {  // the hero can't return to the map of a boss or to where he has fallen, only to a town
    const bool isClosed = isInstanceMap(player.at.mapId) || player.hero.nnowhp() == 0;
    cameFrom = isClosed ? townOf(player.at.mapId) : Home{player.at.mapId, player.at.cell};
  }
  battle = std::move(wanted);
  if (!battle.level) battle.level = player.character.level;
  player.instance = battle.instance;
  const TableRow instance = mydb_instanceinfo_tbl[battle.instance];
  mapId = instance["关联地图ID|RMap"];
  player.restore(player.hero.dwmaxhp(), player.hero.dwmaxmp());
  player.takenTo(mapId, entranceOf(mapId));
  fellowsOf(player).join(battle.mates);
  way.clear();
  for (const Cell point : Split(instance["路点"], "-")) {
    const Pieces parts = Split(point, "|");
    way.push_back({parts[0], parts[1]});
  }
  if (!battle.waves) battle.waves = static_cast<int>(way.size());
  endsAt = runTime() + (battle.seconds ? battle.seconds : instance["副本时间|TimeLong"] / 1000);
  wave = 0;
  fighting = battle.pack > 0;
  // The first wave waits until the client shows the map. If its camera first flies over the map, IntroOver sets the time.
  waveComesAt = instance["航拍标题图"] ? 0 : runTime() + 0.5 + battle.quiet;
}

// Outside instances, this takes the hero to a town.
void Arena::leave() {
  if (!player.instance) {
    const Home town = townOf(player.at.mapId);
    if (town.mapId != player.at.mapId) player.takenTo(town.mapId, town.cell);
    return;
  }
  player.instance = 0;
  fighting = false;
  player.restore(player.hero.dwmaxhp(), player.hero.dwmaxmp());
  player.takenTo(cameFrom.mapId, cameFrom.cell);
  if (battle.left) battle.left();
}

void Arena::goesTo(int map) {
  if (!player.instance || map == mapId) return;
  player.instance = 0;
  fighting = false;
  if (battle.left) battle.left();
}

void Arena::pass() {
  const bool timeIsUp = runTime() >= endsAt;
  if (!fighting) {  // the hero has won, and can look around until the time is up
    if (player.instance && !battle.ends && timeIsUp) leave();
    return;
  }
  if (timeIsUp) return end(false);
  if (!waveComesAt || runTime() < waveComesAt) return;
  if (wave == 0) prepareWave();
  else sendWave();
}

void Arena::prepareWave() {
  ++wave;
  waveComesAt = runTime() + secondsBetweenWaves;
  dungeons::WaveCountsDown soon;
  soon.set_seconds(secondsBetweenWaves);
  player.reply(soon);
  if (battle.waveComes) battle.waveComes(wave, battle.waves);
}

void Arena::sendWave() {
  waveComesAt = 0;
  const auto known = std::ranges::find(dwellers, mapId, &Dwellers::map);
  const Dwellers* here = known == std::end(dwellers) ? dwellers : known;
  if (way.empty()) return end(true);
  const MapCell place = way[(wave - 1) % way.size()];
  if (!battle.rivals.empty()) {
    alive = static_cast<int>(battle.rivals.size());
    for (const Person* rival : battle.rivals) player.rivalAppears(*rival, place, battle.strength);
    return;
  }
  int boss = 0;
  if (battle.bosses.contains(wave)) boss = battle.bosses[wave];
  else if (battle.withBoss && wave == battle.waves) boss = battle.boss ? battle.boss : here->boss;
  alive = battle.pack;
  for (int i = boss ? 1 : 0; i < battle.pack; ++i) player.monsterAppears(here->kinds[(wave + i) % 3], place, battle.strength);
  if (boss) player.monsterAppears(boss, place, battle.strength);
}

void Arena::countKill(int monster) {
  if (!fighting || alive == 0) return;
  --alive;
  if (battle.falls) battle.falls(alive, monster);
  if (alive > 0) return;
  if (wave < battle.waves) prepareWave();
  else end(true);
}

void Arena::countDeath() {
  if (!fighting) return;
  if (--battle.lives < 1) {
    endsAt = runTime();  // the next pass() ends the battle, after the present turn of the monsters
    return;
  }
  player.restore(player.hero.dwmaxhp(), player.hero.dwmaxmp());
  if (battle.revives) battle.revives();
}

void Arena::end(bool won) {
  if (!std::exchange(fighting, false)) return;
  if (!won) player.monstersLeave(0);  // nobody strikes the hero while the player reads the result
  if (battle.ends) return battle.ends(won);
  if (!won) {
    if (battle.wins) refuse(player, Refusal::defeated);
    return leave();
  }
  if (battle.wins) battle.wins();
}
