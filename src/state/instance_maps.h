// Which maps are fought on in instances.
#pragma once
#include "state/dungeons.h"

inline bool isInstanceMap(int mapId) {
  for (const TableRow instance : mydb_instanceinfo_tbl)
    if (instance["关联地图ID|RMap"] == mapId) return true;
  return false;
}
