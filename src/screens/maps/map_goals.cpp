/*
 * Collects the NPCs, monsters or gates of the hero's present map as goals and sends him to one of
 * them. goalsOf builds the list anew at each call, so `tooHard` reflects the hero's level at that
 * moment and goes stale when he rises. goTo turns a chosen goal into a road.
 */
#include "screens/maps/map_goals.h"

#include <algorithm>

#include "base/levels.h"
#include "base/tables.h"
#include "base/text.h"
#include "state/known_maps.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

std::string levelText(int level) { return ReincarnationInfo.getShowLv(level).text; }

std::vector<Goal> npcsOf(int map) {
  std::vector<Goal> found;
  for (const TableRow row : mydb_npcgen_tbl) {
    if (row["MapID"] != map) continue;
    const std::string name(shownName(row["NpcName"]));
    const Cell onTheMap = row["小地图显示"];
    found.push_back({Goal::npc, row.key(), name, onTheMap ? std::string(onTheMap) : name, {row["PointX"], row["PointY"]}});
  }
  // Sorts by pinyin, since the byte order of Chinese names would look random to players. Equal
  // names keep the table's order.
  std::ranges::stable_sort(found, {}, [](const Goal& npc) { return Tools_Return_PINYIN(npc.name); });
  return found;
}

std::vector<Goal> monstersOf(int map) {
  constexpr std::string_view peak = "巅峰";
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  std::vector<Goal> found;
  for (const TableRow row : mydb_monster_tbl) {
    if (row["MapID"] != map) continue;
    const MapCell cell{row["PointX"], row["PointY"]};
    Goal monster{Goal::monster, row.key(), std::string(shownName(row["MonsterName"])), "", cell, row["Level"]};
    if (map == maps::peak) {
      // On this map the level stands in the name: "甲_巅峰12" has "巅峰12" behind the "_", which gives
      // level 12 and the short name "(巅峰12级)". Monsters without the word there are left out.
      const std::string_view behind = Split(row["MonsterName"], "_")[1];  // the part before "_" may contain the word, too
      const std::size_t mark = behind.find(peak);
      if (mark == behind.npos) continue;
      monster.level = Cell(behind.substr(mark + peak.size()));
      monster.shortName = "(" + std::string(peak) + std::to_string(monster.level) + "级)";
      monster.name += monster.shortName;
      // Compared with the peak level, as the number from the name is on that scale and not on that
      // of dwLevel.
      monster.tooHard = monster.level > hero->peaklevel;
    } else {
      monster.name += "(" + levelText(monster.level) + "级)";
      monster.shortName = monster.name;
      monster.tooHard = monster.level > hero->dwLevel;
    }
    found.push_back(std::move(monster));
  }
  std::ranges::stable_sort(found, {}, &Goal::level);
  return found;
}

std::string gateName(const Gate& gate) {
  constexpr int randomGate = 65001, palacePassage = 2;
  const TableRow map = mydb_mapinfo_tbl[gate.DstMapID];
  std::string name = gate.SpeType == palacePassage ? "皇宫密道"
                     : gate.DstMapID == randomGate ? "随机传送门"
                                                   : std::string(shownName(map["MapName"]));
  const std::string levels = levelsOf(map);
  return levels.empty() ? name : name + "(" + levels + ")";
}

std::vector<Goal> gatesOf(int map) {
  std::vector<Goal> found;
  for (const Gate& gate : getAllGateByMapid(map)) {
    // Only the gate listed last is compared, and skipped cells don't replace it. Of cells 0, 1 and
    // 2 steps from the first, one entry remains; a cell 4 steps away gets its own.
    const MapCell cell = gate.cell();
    // A wide gate has several cells side by side. Only the first one counts.
    if (!found.empty() && found.back().id == gate.DstMapID && steps(found.back().cell, cell) < 4) continue;
    const int level = mydb_mapinfo_tbl[gate.DstMapID]["推荐等级|Recommendedgrade"];
    const std::string name = gateName(gate);
    found.push_back({Goal::gate, gate.DstMapID, name, name, cell, level, level > PlayerPool.getHero()->dwLevel});
  }
  return found;
}

}  // namespace

std::string levelsOf(const TableRow& map) {
  // "30|40" gives both level texts joined by "~", and "30" gives just the one.
  const Pieces range = Split(map["地图练级等级区间|LevelRange"], "|");
  return range[0] ? levelText(range[0]) + (range.size() > 1 ? "~" + levelText(range[1]) : "") + "级" : "";
}

std::vector<Goal> goalsOf(Goal::Kind kind) {
  const int here = Map_GetNowMapData().MapID;
  return kind == Goal::npc ? npcsOf(here) : kind == Goal::monster ? monstersOf(here) : gatesOf(here);
}

void goTo(const Goal& goal, std::function<void()> atNpc) {
  // A monster's own cell only marks it on the map; the destination comes from placeOfMonster.
  Road road{.to = goal.kind == Goal::monster ? placeOfMonster(goal.id) : Place{Map_GetNowMapData().MapID, goal.cell}};
  if (goal.kind == Goal::npc) {
    road.npcId = goal.id;
    road.arrive = std::move(atNpc);
  }
  if (goal.kind == Goal::gate) travel(std::move(road));
  else travelSwiftly(std::move(road));
}
