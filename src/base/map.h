// The map that the hero is on: what its ground is made of, what stands on it, and where one can walk.
// Its file, res/maps/<id>.map, is drawn by hand; res/maps/README.md tells how.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/path.h"
#include "engine/geometry.h"

enum class Ground : std::uint8_t { grass, flowers, earth, stone, sand, water };

// What stands on the ground, or lies flat on it.
struct Scenery {
  const char* drawing;  // in res/skin/ground
  MapCell left;         // the first cell of its lowest row
  int columns = 1;
  bool flat = false;
};

// Walking onto it leads to another map.
struct Gate {
  int DstMapID = 0;
  int SPointX = 0, SPointY = 0;
  int SpeType = 0;  // 2: secret passage of the palace
  MapCell arrival;  // on the other map

  MapCell cell() const { return {SPointX, SPointY}; }
};

struct Map {
  int side = 0;
  std::vector<Ground> ground;  // row by row from the top, as all of these
  std::vector<bool> blocked, safe;
  std::vector<Scenery> scenery;
  std::vector<Gate> gates;
};
// What is wrong with the file is reported, and what can be read is used.
Map readMap(int mapId);

// Kinds of places where other rules hold, as the map table tells them.
namespace MapMark {
enum : int {
  ordinary = 0,
  dungeon = 1,
  royalCity = 2,  // while it is besieged
  palace = 6,
  quickRevival = 14,
  goldDungeon = 29,
  wingDungeon = 30,
  betweenServers = 31,
  killingFields = 34,
  guildBoss = 35,
  mine = 36,
  martialContest = 38,
  canyon = 40,  // where threes fight
  dragonRidge = 41,
  treasureVault = 42,
  bloodRoad = 43,
  ridgeAltar = 44,
  springMine = 45,
  arena = 46,
  demonHall = 47,
  bossRoom = 48,  // of the demon hall
  springRace = 50,
  temple = 51,
  cityBetweenServers = 52,
  palaceBetweenServers = 53,
  camp = 58,  // of the night siege
  revivalSite = 59,
  soulBeasts = 60
};
}

struct MapData {
  int MapID = 0;  // row of the map table; 0 without a map
  std::string MapName;
  int nSpecialMark = 0;  // MapMark
};
inline constexpr int creationMap = 6003;  // the story that a new character plays through first
const MapData& Map_GetNowMapData();
const Map& nowMap();
const WalkGrid& nowWalkGrid();
void changeMap(int mapId);  // 0: none

// 0 free, 1 blocked, or free and in the safe zone.
inline constexpr int safeZone = 2;
int Map_GetNowMapBlock(int x, int y);
const std::vector<Gate>& getAllGateByMapid(int mapId);
// The first gate on the shortest way to a map; for the present one the gate of the way back. None if no way leads there.
const Gate* gateTowards(int mapId);

// The scene lies in pixels, y upwards, and is seen at a slant. Cell (0, 0) has its middle at (0, 0).
inline constexpr Size cellSize{64, 48};
constexpr Vec2 TransLogicPosToWorldPosVec2(MapCell cell) {
  return {cell.x * cellSize.width, -cell.y * cellSize.height};
}
constexpr Vec2 TransSencePosToLogicPosVec2_float(Vec2 scene) {
  return {scene.x / cellSize.width, -scene.y / cellSize.height};
}
inline MapCell cellAt(Vec2 scene) {
  const Vec2 cell = TransSencePosToLogicPosVec2_float(scene);
  return {static_cast<int>(std::lround(cell.x)), static_cast<int>(std::lround(cell.y))};
}
