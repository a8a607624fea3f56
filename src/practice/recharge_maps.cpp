// The ranking of recharges in the practice world, and the maps that players can enter for recharging.
#include "state/recharge_maps.h"

#include <algorithm>
#include <set>

#include "base/text.h"
#include "practice/bosses.h"
#include "practice/player.h"
#include "practice/refusals.h"
#include "proto/pavilion.pb.h"
#include "world/map.h"

namespace {

constexpr struct {
  const char* name;
  int ingots;
} others[] = {{"醉卧长安", 32'800}, {"沐晚晴", 12'600}, {"独孤问天", 4'980}, {"青丘月", 3'280},
              {"顾长风", 1'980},    {"一剑霜寒", 980},  {"红袖添香", 300},   {"小桥流水", 60}};

void tellRanks(Player& player) {
  std::vector<std::pair<int, std::string>> all;
  if (const int own = player.hero.maxbadge()) all.emplace_back(own, player.hero.fullname());
  for (const auto& [name, ingots] : others) all.emplace_back(ingots, utf2asc(name));
  // A hero who has caught up with somebody stands before him, so that something is always missing for the next place.
  std::ranges::stable_sort(all, std::greater(), &std::pair<int, std::string>::first);
  pavilion::RechargeRanks ranks;
  for (const auto& [ingots, name] : all) {
    auto& told = *ranks.add_players();
    told.set_szname(name);
    told.set_nval(ingots);
  }
  player.reply(ranks);
}

// Tells the bosses of the hero's map if it is one of these maps, or else those of all of them.
void tellBosses(Player& player) {
  std::set<int> maps;
  for (const TableRow row : mydb_chongzhimap_tbl) maps.insert(row["地图"]);
  const bool withSoulBeasts = mydb_mapinfo_tbl[player.at.mapId]["特殊地图标示|nSpecialMark"] == MapMark::soulBeasts;
  if (withSoulBeasts || maps.contains(player.at.mapId)) maps = {player.at.mapId};
  pavilion::RechargeBosses bosses;
  for (const TableRow row : mydb_monster_tbl) {
    if (!maps.contains(row["MapID"]) || !isBoss(row.key())) continue;
    const auto known = player.bossesComeAt.find(row.key());
    auto& told = *bosses.add_bosses();
    told.set_itemid(row.key());
    told.set_itemcount(known == player.bossesComeAt.end() ? 0 : std::max(0, static_cast<int>(known->second - runTime())));
  }
  player.reply(bosses);
}

void fly(Player& player, int mapId) {
  if (refuse(player, player.instance ? Refusal::notPossible : Refusal::none)) return;
  if (mydb_mapinfo_tbl.has(mapId)) player.takenTo(mapId, entranceOf(mapId));
}

const Feature rechargeMaps{[](Player& player) {
  player.on<pavilion::QueryRechargeRanks>([&player](const auto&) { tellRanks(player); });
  player.on<pavilion::QueryRechargeBosses>([&player](const auto&) { tellBosses(player); });
  player.on<pavilion::FlyToMap>([&player](const auto& request) { fly(player, request.mapid()); });
}};

}  // namespace
