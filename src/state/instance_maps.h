// Maps of instances.
#pragma once
#include "state/bosses.h"
#include "state/dungeons.h"

inline bool isInstanceMap(int mapId) {
  for (const TableRow instance : mydb_instanceinfo_tbl)
    if (instance["关联地图ID|RMap"] == mapId) return true;
  return false;
}

// Whether a gate of this map takes the hero away as soon as he steps on it. In instances, the player is asked first, except in
// the lair of a personal boss.
inline bool gatesLeadAway(int mapId) {
  if (!isInstanceMap(mapId)) return true;
  for (const TableRow boss : mydb_boss_tbl)
    if (boss["BOSS类型|btBossType"] == personalBoss && boss["所在地图|boss_map_id"] == mapId) return true;
  return false;
}
