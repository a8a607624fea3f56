// The hero's quests and rings, as the server keeps them, and how he goes on with them.
#pragma once
#include <tuple>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/roles.h"

enum QUESTSTATUS { QUESTNEW = 1, QUESTDOING, QUESTCOMPLETED, QUESTFINISH };
enum QUEST_TYPE { QuestType_MAINLINE = 1, QuestType_BRANCHLINE = 2 };  // as in the table questinfo
QUEST_TYPE questType(int questId);

// What a quest in progress waits for. Other numbers have no rule of their own.
enum QuestTargetType {
  reachLevel = 1,
  firstOfMonsters = 2,
  lastOfMonsters = 5,
  talkToNpc = 6,
  clearStage = 7
};
QuestTargetType questTargetType(int questId);
inline Event<int> questLeadsToStage;  // of the story, a row of the table pinsinfo

struct QuestRecord {
  struct Target {
    int nTarID = 0;  // a monster, where the quest asks for monsters
    int nCurCount = 0, nTarCount = 0;
  };
  int nID = 0;
  QUESTSTATUS nActionType = QUESTNEW;
  std::vector<Target> Data;
};

struct LoopRecord {
  int nID = 0;      // row of the table huanshirenwu; 0 without a ring
  int bStatus = 0;  // 0 offered, 1 taken, 2 its target is reached, 3 all rings are done
  int dwLoops = 0;
  int type = 0;  // 1 hunt the monster, 2 defeat the boss
  int dwMonsterID = 0, dwCurCount = 0, dwTotalCount = 0;
  std::tuple<int, int, int> stage() const { return {nID, dwLoops, bStatus}; }  // which one it is, and how far he is
};

// The tracker lists more than quests, under ids below 0.
inline constexpr int vipExperienceRow = -2, dailyTasksRow = -3;
constexpr int loopMissionRow(int loopId) { return -loopId - 100; }

struct QuestLog {
  std::vector<QuestRecord> quests;  // main quests first
  LoopRecord LoopDataList;
  bool goesOnByItself = false;
  bool isBusy = false;  // with what the player has chosen, as long as that has a panel beside the map

  const std::vector<QuestRecord>& GetAllMissionData() const { return quests; }
  const QuestRecord* GetDataByMissionID(int id) const;  // good until quests change
  bool GetbLoopMission() const { return LoopDataList.nID != 0; }

  // The hero goes on with what a row of the tracker stands for: he walks to the NPC or to the monsters, or
  // the feature's screen opens.
  void OperateFunctionByMissionID(int id) const;
  // From now on he goes on with his main quest by himself, or no longer. True: he does.
  bool Switch_AutoMission_MainLine();
  void RefreshAutoMission() const;  // he does so again, after something else has had him
  int stageOnHisWay() const;        // of the story, which that quest has sent him to; 0: none
};
inline PerLogin<QuestLog> MissionInfo;
inline Event<> missionsChanged;  // quests or the ring
inline PerLogin<bool> talksOfQuest;  // an NPC has told him of one, and waits for his answer
inline PerLogin<double> readsUntil;  // in run time: what an NPC offers him besides
constexpr double secondsToRead = 10;  // before his main quest leads him on

// The quest that this NPC gives or takes back now, if any.
const QuestRecord* questOfNpc(int npcId);
bool isRingOfNpc(int npcId);  // the ring that the hero is at begins or ends with him now
enum QUESTOPERTA { QT_GET = 1, QT_FINISH = 2 };
void sendMsg_9_5(int questId, QUESTOPERTA, const Role& npc);  // takes it, or hands it in

// Rings: takes one (0) or claims what it gives (1) so many times; and does it at once, for what it costs.
void send_msg_9_22(int kind, const Role& npc, int times);
int tripleClaimPrice(int ringId, bool monthCard);  // in ingots
void send_msg_9_42();  // finishes it at once, for ingots
// The same on the dragon ridge.
void send_msg_9_43(const Role& npc, int times = 0);  // 0 takes it, else claims what it gives so many times
void send_msg_9_45();  // likewise that of the ridge

// Some rings ask for a boss, who waits in an instance.
enum class RingInstance { left, inside, finished };
inline PerLogin<RingInstance> ringInstance;
inline Event<> ringInstanceChanged;

inline Event<int, QUESTSTATUS> questAdvanced;  // the hero has taken a quest, or handed it in
inline Event<> questLeadsFar;                  // he has set out for another map
inline Event<bool> heroStoryTold;              // a new hero fights his first battle; false: it is over
inline Event<double> gatheringTold;            // he gathers for so many seconds; 0: no longer
inline PerLogin<double> gathersUntil;          // in run time

// What handing it in brings, for a hero of this class; money and experience are items too.
struct QuestReward {
  int item;
  std::int64_t count;
};
std::vector<QuestReward> questRewards(int questId, int job);
