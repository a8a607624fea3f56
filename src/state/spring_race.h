// The spring race: heroes run from one NPC to the next, and use skills that they find on the way.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "world/path.h"

inline const Table mydb_jingsu_npc_tbl{"jingsu_npc"}, mydb_jingsu_jiangli_tbl{"jingsu_jiangli"};
inline const Table mydb_jingsu_shenfu_tbl{"jingsu_shenfu"};  // runes that lie on the way
constexpr int preparation = 300;                             // seconds

struct SpringRace {
  std::int64_t starttime = 0, endtime = 0;  // begin of the preparation, end of the race; 0: not told
  std::vector<std::string> firstthree;      // the leading players
  int npcId = -1;                           // the NPC that the hero has to find next; -1: none
  int missionId = -1;                       // the number of the NPC's text; -1: none
  std::vector<int> skills;                  // that the hero can cast once each
  std::vector<int> runeidTbl;               // runes that the hero has picked up
};
inline PerLogin<SpringRace> SpringRaceInfo;
inline Event<> raceChanged;
inline Event<int> raceSkillLearned;

struct Racer {
  std::string playername;
  int usetime = 0;  // seconds
};
inline Event<std::vector<Racer>> raceEnded;  // the winner first

void send_msg_21_28(int npcId);  // answers the NPC that the hero has found
void takeRaceRune(MapCell);      // takes the rune on this cell, if there is one that the hero hasn't had
struct RaceCast {
  int skill = 0, target = 0, x = -1, y = -1, dir = 0;
};
void castRaceSkill(const RaceCast&);
