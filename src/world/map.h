// Maps: their ground and scenery, and where roles can walk. A map is drawn as text in res/maps/<id>.map; res/maps/README.md
// describes the format.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/geometry.h"
#include "world/path.h"

enum class Ground : std::uint8_t { grass, flowers, earth, stone, sand, water };

// A tree, a house, a carpet...
struct Scenery {
  const char* drawing;  // name of the picture in res/skin/ground
  MapCell left;         // its lower left cell
  int columns = 1;
  bool flat = false;
};

// A cell that takes the hero to another map when he steps onto it.
struct Gate {
  int DstMapID = 0;
  int SPointX = 0, SPointY = 0;
  int SpeType = 0;  // 2: secret passage of the palace
  MapCell arrival;  // where the hero arrives on the other map

  MapCell cell() const { return {SPointX, SPointY}; }
};

struct Map {
  int side = 0;
  std::vector<Ground> ground;  // `side` times `side` cells, row by row from the top; so are `blocked` and `safe`
  std::vector<bool> blocked, safe;
  std::vector<Scenery> scenery;
  std::vector<Gate> gates;
};
// Reports mistakes in the file, and uses the rest.
Map readMap(int mapId);

// Kinds of maps with rules of their own, as the map table numbers them.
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
  canyon = 40,  // of the matches three against three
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

// Where heroes arrive on this map, unless they come through a gate.
MapCell entranceOf(int mapId);

struct MapData {
  int MapID = 0;  // row of the map table; 0 without a map
  std::string MapName;
  int nSpecialMark = 0;  // MapMark
};
inline constexpr int creationMap = 6003;  // of the battle that each new character fights first
const MapData& Map_GetNowMapData();
const Map& nowMap();
const WalkGrid& nowWalkGrid();
void changeMap(int mapId);  // 0: leaves the present map

// 0: free, 1: blocked, safeZone: free, and nobody can be attacked there.
inline constexpr int safeZone = 2;
int Map_GetNowMapBlock(int x, int y);
const std::vector<Gate>& getAllGateByMapid(int mapId);
// The first gate on the shortest way to a map, or nullptr if no way leads there. For the present map: a gate from which a way
// leads back.
const Gate* gateTowards(int mapId);

// The scene is measured in pixels, y upwards, with the middle of cell (0, 0) at (0, 0). Cells look lower than wide, since the
// ground is seen at a slant.
inline constexpr Size cellSize{64, 48};
constexpr Vec2 TransLogicPosToWorldPosVec2(MapCell cell) { return {cell.x * cellSize.width, -cell.y * cellSize.height}; }
constexpr Vec2 TransSencePosToLogicPosVec2_float(Vec2 scene) { return {scene.x / cellSize.width, -scene.y / cellSize.height}; }
inline MapCell cellAt(Vec2 scene) {
  const Vec2 cell = TransSencePosToLogicPosVec2_float(scene);
  return {static_cast<int>(std::lround(cell.x)), static_cast<int>(std::lround(cell.y))};
}
