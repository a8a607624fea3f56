/*
 * Turns the text of a map into ground, blocked and safe cells, scenery and gates, and holds the
 * present map. A MapReader does all its work in its constructor: it reads settings and rows, then
 * draws them into `map`, which readMap() moves out. changeMap() replaces the one Present, whose
 * table data, Map and WalkGrid belong together. Gates of other maps are read separately and
 * cached, so that gateTowards() can search from map to map.
 */
#include "world/map.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>
#include <optional>
#include <sstream>

#include "base/tables.h"
#include "base/text.h"
#include "engine/files.h"
#include "engine/log.h"

namespace {

enum Way { open, blocked, passage };  // passage: open in the middle
// The meaning of a character in a map's drawing: a kind of ground, or a thing that stands on the ground around it.
struct Sign {
  char character;
  Way way;
  Ground ground;
  const char* thing = nullptr;
  int columns = 1, rows = 1;     // the thing is drawn as a block of this many equal characters
  const char* behind = nullptr;  // the picture to use where another thing of this kind stands in front
};
constexpr Sign signs[] = {
    {'.', open, Ground::grass},     {',', open, Ground::flowers},
    {':', open, Ground::earth},     {'+', open, Ground::stone},
    {'-', open, Ground::sand},      {'~', blocked, Ground::water},
    {'T', blocked, {}, "tree"},     {'P', blocked, {}, "pine"},
    {'R', blocked, {}, "rock"},     {'#', blocked, {}, "wall", 1, 1, "wall_top"},
    {'L', blocked, {}, "lantern"},  {'B', blocked, {}, "banner"},
    {'C', blocked, {}, "cauldron"}, {'H', blocked, {}, "house", 4, 3},
    {'A', passage, {}, "gate", 3},  {'O', open, {}, "medallion", 3, 3},
};

const Sign* signOf(char character) {
  const auto found =
      std::find_if(std::begin(signs), std::end(signs), [&](const Sign& sign) { return sign.character == character; });
  return found == std::end(signs) ? nullptr : found;
}

// Reads a text without the byte order mark that some editors put at its beginning.
std::optional<std::string> readText(const std::string& file) {
  std::optional<std::string> content = readFile(file);
  // With the mark left in, a first line such as "map" or "like 12" wouldn't be recognized.
  if (content && content->starts_with("\xEF\xBB\xBF")) content->erase(0, 3);
  return content;
}

class MapReader {
 public:
  explicit MapReader(int mapId) : file("maps/" + std::to_string(mapId) + ".map") {
    std::optional<std::string> content = readText(file);
    constexpr std::string_view sameAs = "like ";
    if (content && content->starts_with(sameAs)) {
      // The other file replaces this one altogether, settings included, and faults are reported
      // under its name. A "like" in that second file isn't followed: readSetting() takes it for an
      // unknown word.
      file = "maps/" + std::to_string(Cell(std::string_view(*content).substr(sameAs.size())).integer()) + ".map";
      content = readText(file);
    }
    if (content) {
      read(*content);
    } else {
      reportProblem(file, ": there is no such file");
      rows.assign(64, std::string(64, '.'));  // a map that can't be read becomes a meadow
    }
    draw();
    if (faults) reportProblem(firstFault, faults > 1 ? "; faults in all: " + std::to_string(faults) : "");
  }

  Map map;

 private:
  // Counts each fault but keeps only the text of the first. `line` must be set before: read()
  // counts it, and draw() derives it for each row.
  void fault(const std::string& what) {
    if (faults++ == 0) firstFault = file + ":" + std::to_string(line) + ": " + what;
  }

  // Reads the settings at the beginning of the file, then the drawing.
  void read(const std::string& content) {
    std::istringstream lines(content);
    std::string text;
    while (std::getline(lines, text)) {
      if (text.ends_with('\r')) text.pop_back();
      if (!firstRow) ++line;
      if (firstRow) rows.push_back(text);
      else if (text == "map") firstRow = line + 1;
      else readSetting(text);
    }
    while (!rows.empty() && rows.back().empty()) rows.pop_back();
    if (rows.empty()) fault("there is no drawing after a line \"map\"");
  }

  void readSetting(const std::string& text) {
    std::istringstream words(text);
    std::string name;
    if (!(words >> name) || name.starts_with('#')) return;
    if (name == "safe") {
      Zone zone;
      if (!(words >> zone.left >> zone.top >> zone.right >> zone.bottom)) return fault("a safe zone needs two corners");
      safeZones.push_back(zone);
    } else if (name == "gate") {
      Gate gate;
      if (!(words >> gate.SPointX >> gate.SPointY >> gate.DstMapID >> gate.arrival.x >> gate.arrival.y))
        return fault("a gate needs its cell, the other map and the cell there");
      words >> gate.SpeType;
      map.gates.push_back(gate);
    } else {
      fault("unknown word \"" + name + "\"");
    }
  }

  void draw() {
    map.side = std::max(static_cast<int>(rows.size()), 1);
    const std::size_t cells = map.side * map.side;
    map.ground.resize(cells);
    map.blocked.resize(cells);
    map.safe.resize(cells);
    taken.resize(cells);
    for (int y = 0; y < static_cast<int>(rows.size()); ++y) {
      line = firstRow + y;
      if (rows[y].size() != rows.size())
        fault("this row has " + std::to_string(rows[y].size()) + " cells, but there are " + std::to_string(rows.size()) +
              " rows");
      rows[y].resize(rows.size(), '.');
    }
    // Drawing starts only when all rows have the same length, because place() and
    // commonestAround() also look at rows above and below the present one.
    for (int y = 0; y < static_cast<int>(rows.size()); ++y) {
      line = firstRow + y;
      for (int x = 0; x < map.side; ++x) drawCell(x, y);
    }
    for (const Zone& zone : safeZones)
      for (int y = std::max(zone.top, 0); y <= std::min(zone.bottom, map.side - 1); ++y)
        for (int x = std::max(zone.left, 0); x <= std::min(zone.right, map.side - 1); ++x) map.safe[y * map.side + x] = true;
  }

  void drawCell(int x, int y) {
    const Sign* sign = signOf(rows[y][x]);
    if (!sign) return fault(std::string("unknown sign \"") + rows[y][x] + "\"");
    if (sign->thing) {
      // Cells are visited row by row, so a block is first met at its upper left cell. place() then
      // takes the others, and they are skipped here.
      if (!taken[y * map.side + x]) place(*sign, x, y);
      return;
    }
    map.ground[y * map.side + x] = sign->ground;
    map.blocked[y * map.side + x] = sign->way == blocked;
  }

  // Chooses the ground beneath a thing from the cells around it; for a house at column 10, columns
  // 9 to 14 are looked at. Water and things, the house itself included, don't count. A tie goes to
  // the kind that comes first in Ground, and if nothing counts, that is grass.
  Ground commonestAround(const Sign& sign, int left, int top) const {
    std::array<int, 6> counts{};
    for (int y = std::max(top - 1, 0); y <= std::min(top + sign.rows, map.side - 1); ++y)
      for (int x = std::max(left - 1, 0); x <= std::min(left + sign.columns, map.side - 1); ++x)
        if (const Sign* other = signOf(rows[y][x]); other && !other->thing && other->way == open)
          ++counts[static_cast<int>(other->ground)];
    return static_cast<Ground>(std::max_element(counts.begin(), counts.end()) - counts.begin());
  }

  void place(const Sign& sign, int left, int top) {
    const auto eachCell = [&](auto act) {
      for (int y = top; y < top + sign.rows; ++y)
        for (int x = left; x < left + sign.columns; ++x) act(x, y);
    };
    bool whole = true;
    eachCell([&](int x, int y) {
      // The bounds are tested before the cell is read. A block that isn't whole takes none of its
      // cells, so each tries again: a lone house with one cell missing counts 11 faults.
      whole = whole && x < map.side && y < map.side && rows[y][x] == sign.character && !taken[y * map.side + x];
    });
    if (!whole)
      return fault(std::string("\"") + sign.character + "\" is drawn " + std::to_string(sign.columns) + " wide and " +
                   std::to_string(sign.rows) + " high");
    const Ground ground = commonestAround(sign, left, top);
    eachCell([&](int x, int y) {
      taken[y * map.side + x] = true;
      map.ground[y * map.side + x] = ground;
      // In a passage only the middle column is free: for a gate 3 wide, that is left + 1.
      map.blocked[y * map.side + x] = sign.way == blocked || (sign.way == passage && x != left + sign.columns / 2);
    });
    const bool hidden = sign.behind && top + 1 < map.side && rows[top + 1][left] == sign.character;
    map.scenery.push_back({hidden ? sign.behind : sign.thing, {left, top + sign.rows - 1}, sign.columns, sign.way == open});
  }

  struct Zone {
    int left, top, right, bottom;
  };
  std::string file;
  std::vector<Zone> safeZones;
  std::vector<std::string> rows;
  std::vector<bool> taken;  // cells on which a thing stands
  int firstRow = 0;         // the line of the file where the drawing begins, once that is known
  int line = 0, faults = 0;
  std::string firstFault;
};

struct Present {
  MapData data;
  Map map;
  WalkGrid grid;
};
Present& present() {
  static Present now;
  return now;
}

}  // namespace

Map readMap(int mapId) { return std::move(MapReader(mapId).map); }

MapCell entranceOf(int mapId) {
  const TableRow map = mydb_mapinfo_tbl[mapId];
  return {map["传送点坐标X|dwTransmitx"], map["传送点坐标Y|dwTransmity"]};
}

const MapData& Map_GetNowMapData() { return present().data; }
const Map& nowMap() { return present().map; }
const WalkGrid& nowWalkGrid() { return present().grid; }

void changeMap(int mapId) {
  if (mapId == present().data.MapID) return;
  // Leaving with 0 ends here, with a map of side 0 on which no cell is free. Pointers to parts of
  // the former map, such as its gates, are no longer valid.
  present() = {};
  if (!mapId) return;
  Map map = readMap(mapId);
  // The grid needs `blocked`, so it is built before the map is moved away.
  WalkGrid grid(map.side, map.blocked);
  const TableRow row = mydb_mapinfo_tbl[mapId];
  present() = {
      {mapId, std::string(shownName(row["MapName"])), row["特殊地图标示|nSpecialMark"]}, std::move(map), std::move(grid)};
}

int Map_GetNowMapBlock(int x, int y) {
  if (!nowWalkGrid().free({x, y})) return 1;
  return nowMap().safe[y * nowMap().side + x] ? 2 : 0;
}

const std::vector<Gate>& getAllGateByMapid(int mapId) {
  // Each map is read at most once while the program runs. Inserting into a std::map doesn't move
  // its entries, so the pointers that gateTowards() returns stay valid.
  static std::map<int, std::vector<Gate>> known;
  const auto [gates, isNew] = known.try_emplace(mapId);
  if (isNew && mapId) gates->second = readMap(mapId).gates;
  return gates->second;
}

const Gate* gateTowards(int mapId) {
  // A breadth-first search over the maps. Each one that is reached gets the gate of the present map that leads towards it.
  std::map<int, const Gate*> through{{Map_GetNowMapData().MapID, nullptr}};
  std::deque<int> open{Map_GetNowMapData().MapID};
  for (; !open.empty(); open.pop_front())
    for (const Gate& gate : getAllGateByMapid(open.front())) {
      // `first` is nullptr only for the present map, whose own gates begin the ways. If map 1 has
      // gate A to 2, and 2 has a gate to 3, then 2 is stored with A, and a search for 3 returns A.
      const Gate* first = through.at(open.front());
      // Tested before `through`, which holds the present map from the start; otherwise a way back
      // to it would never be found.
      if (gate.DstMapID == mapId) return first ? first : &gate;
      // Only a map that is new here joins the queue, so gates that lead in circles don't keep the
      // search going.
      if (through.try_emplace(gate.DstMapID, first ? first : &gate).second) open.push_back(gate.DstMapID);
    }
  return nullptr;
}
