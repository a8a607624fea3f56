/*
 * Checks how maps are read from text, and that the maps shipped with the game can be walked. The
 * first two tests write small drawings to files, call readMap and compare cells, gates and
 * reported problems. The last one makes each map of the table the current one, gathers the cells
 * where heroes arrive or have business, and looks for a way to each of them from the first.
 */
#include "world/map.h"

#include <gmock/gmock.h>

#include "base/tables.h"
#include "own_files.h"

namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

TEST(Map, IsReadAsItIsDrawn) {
  OwnFiles files;
  // The text starts with a byte order mark and its lines end with a carriage return; neither may
  // count as a fault.
  files.write("maps/7.map",
              "\xEF\xBB\xBFsafe 1 1 2 9\r\n"
              "# a yard\r\n"
              "gate 2 0 8 5 6\r\n"
              "map\r\n"
              ".AAA.\r\n"
              "..:..\r\n"
              "~~:--\r\n"
              "~~:-T\r\n"
              "~~:--\r\n");
  const Map map = readMap(7);
  EXPECT_THAT(files.problems, IsEmpty());
  // Cells lie row after row: (3, 1) has index 1 * 5 + 3 = 8.
  const auto at = [&](int x, int y) { return static_cast<std::size_t>(y * map.side + x); };
  EXPECT_EQ(map.side, 5);
  EXPECT_TRUE(map.blocked[at(1, 0)] && !map.blocked[at(2, 0)] && map.blocked[at(3, 0)]) << "one walks through a gate";
  EXPECT_TRUE(map.blocked[at(0, 2)] && map.blocked[at(4, 3)] && !map.blocked[at(3, 3)]);
  EXPECT_EQ(map.ground[at(4, 3)], Ground::sand) << "a tree stands on the ground around it";
  // The safe area would go on past the last row, 4; it ends there without a problem being
  // reported.
  EXPECT_TRUE(map.safe[at(1, 1)] && map.safe[at(2, 4)] && !map.safe[at(3, 1)] && !map.safe[at(1, 0)]);
  ASSERT_EQ(map.gates.size(), 1u);
  EXPECT_EQ(map.gates[0].DstMapID, 8);
  EXPECT_EQ(map.gates[0].arrival, (MapCell{5, 6}));
}

TEST(Map, SaysWhereItIsBrokenAndIsUsedAllTheSame) {
  // Line numbers count from 1 and include empty lines. Each map gives one problem, even where
  // eleven faults were found, and still has a side.
  const struct {
    const char *content, *problem;
    int side;
  } cases[] = {
      {"map\n...\n..\n...\n", "7.map:3: this row has 2 cells, but there are 3 rows", 3},
      {"map\n..\n.?\n", "7.map:3: unknown sign \"?\"", 2},
      {"\nmap\nHHH.\nHHHH\nHHHH\n....\n", "7.map:3: \"H\" is drawn 4 wide and 3 high; faults in all: 11", 4},
      {"gate 1 1\nmap\n.\n", "7.map:1: a gate needs its cell, the other map and the cell there", 1},
      {"sfae 1 1 2 2\nmap\n.\n", "7.map:1: unknown word \"sfae\"", 1},
      {"safe 0 0 1 1\n", "7.map:1: there is no drawing after a line \"map\"", 1},
  };
  for (const auto& [content, problem, side] : cases) {
    OwnFiles files;
    files.write("maps/7.map", content);
    EXPECT_EQ(readMap(7).side, side) << content;
    EXPECT_THAT(files.problems, ElementsAre(EndsWith(problem)));
  }
  OwnFiles files;
  EXPECT_GT(readMap(8).side, 0);
  EXPECT_EQ(files.problems.size(), 1u);
}

// Heroes can reach every place to which players may want to go, wherever they arrive.
TEST(Map, ShippedOnesAreWhole) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  for (const TableRow row : mydb_mapinfo_tbl) {
    changeMap(row["MapID"]);
    std::vector<MapCell> places;
    for (const Gate& gate : nowMap().gates) places.push_back({gate.SPointX, gate.SPointY});
    const MapCell entrance{row["传送点坐标X|dwTransmitx"], row["传送点坐标Y|dwTransmity"]};
    // An entrance at (0, 0) counts as none.
    if (entrance != MapCell{}) places.push_back(entrance);
    for (const TableRow other : mydb_mapinfo_tbl)
      if (other["ResurPointMapID"] == Map_GetNowMapData().MapID) places.push_back({other["ResurPointX"], other["ResurPointY"]});
    for (const TableRow other : mydb_mapinfo_tbl)
      for (const Gate& gate : getAllGateByMapid(other["MapID"]))
        if (gate.DstMapID == Map_GetNowMapData().MapID) places.push_back(gate.arrival);
    for (const Table* table : {&mydb_npcgen_tbl, &mydb_monster_tbl})
      for (const TableRow being : *table)
        if (being["MapID"] == Map_GetNowMapData().MapID) places.push_back({being["PointX"], being["PointY"]});
    for (const MapCell place : places) {
      EXPECT_NE(Map_GetNowMapBlock(place.x, place.y), 1) << Map_GetNowMapData().MapName << place.x << "," << place.y;
      // A way to a goal that can't be reached may still lead near it, so its last cell is compared
      // too.
      const std::vector<MapCell> way = nowWalkGrid().path(places[0], place);
      EXPECT_TRUE(place == places[0] || (!way.empty() && way.back() == place)) << place.x << "," << place.y;
    }
  }
  EXPECT_THAT(files.problems, IsEmpty());
}

}  // namespace
