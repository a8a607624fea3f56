// The spring race: on foot from one NPC to the next, with skills that are found on the way.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/path.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_jingsu_npc_tbl{"jingsu_npc"}, mydb_jingsu_jiangli_tbl{"jingsu_jiangli"};
inline const Table mydb_jingsu_shenfu_tbl{"jingsu_shenfu"};  // runes that lie on the way
constexpr int preparation = 300;    // seconds

struct SpringRace {
  std::int64_t starttime = 0, endtime = 0;  // of the preparation, and of the race; 0: not told
  std::vector<std::string> firstthree;      // who leads
  int npcId = -1;                           // whom the hero has to find next
  int missionId = -1;                       // what they say to him
  std::vector<int> skills;                  // that he holds
  std::vector<int> runeidTbl;               // that he has picked up
};
inline PerLogin<SpringRace> SpringRaceInfo;
inline Event<> raceChanged;
inline Event<int> raceSkillLearned;

struct Racer {
  std::string playername;
  int usetime = 0;  // seconds
};
inline Event<std::vector<Racer>> raceEnded;  // by their places

void send_msg_21_28(int npcId);  // answers at this checkpoint
void takeRaceRune(MapCell);  // if one lies there that he hasn't had
struct RaceCast {
  int skill = 0, target = 0, x = -1, y = -1, dir = 0;
};
void castRaceSkill(const RaceCast&);
