// The hero's quests and how he continues them. A ring is one of the daily tasks that follow each other.
#pragma once
#include <tuple>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "world/roles.h"

enum QUESTSTATUS { QUESTNEW = 1, QUESTDOING, QUESTCOMPLETED, QUESTFINISH };
enum QUEST_TYPE { QuestType_MAINLINE = 1, QuestType_BRANCHLINE = 2 };  // as in the table questinfo
QUEST_TYPE questType(int questId);

// What a quest in progress asks for. The client treats all other numbers alike.
enum QuestTargetType { reachLevel = 1, firstOfMonsters = 2, lastOfMonsters = 5, talkToNpc = 6, clearStage = 7 };
QuestTargetType questTargetType(int questId);
inline Event<int> questLeadsToStage;  // a stage of the story, a row of the table pinsinfo

struct QuestRecord {
  struct Target {
    int nTarID = 0;  // by questTargetType(): a monster, a stage, or the feature whose page opens
    int nCurCount = 0, nTarCount = 0;
  };
  int nID = 0;
  QUESTSTATUS nActionType = QUESTNEW;
  std::vector<Target> Data;
};

struct LoopRecord {
  int nID = 0;      // row of the table huanshirenwu; 0 without a ring
  int bStatus = 0;  // 0 offered, 1 taken, 2 target reached, 3 all rings done
  int dwLoops = 0;
  int type = 0;  // 1 hunt the monster, 2 defeat the boss
  int dwMonsterID = 0, dwCurCount = 0, dwTotalCount = 0;
  std::tuple<int, int, int> stage() const { return {nID, dwLoops, bStatus}; }  // tells rings and their progress apart
};

// Rows of the quest tracker that aren't quests. Their ids are below 0.
inline constexpr int vipExperienceRow = -2, dailyTasksRow = -3;
constexpr int loopMissionRow(int loopId) { return -loopId - 100; }
inline Event<> vipExperienceWanted;  // the player has tapped the row about it

struct QuestLog {
  std::vector<QuestRecord> quests;  // main quests first, then those that the hero has taken
  LoopRecord LoopDataList;
  bool goesOnByItself = false;
  bool isBusy = false;  // the hero is where a panel stands beside the map, such as in an instance

  const std::vector<QuestRecord>& GetAllMissionData() const { return quests; }
  const QuestRecord* GetDataByMissionID(int id) const;  // valid until the quests change; nullptr: none
  bool GetbLoopMission() const { return LoopDataList.nID != 0; }

  // The hero continues with a row of the tracker: he walks to the NPC or to the monsters, or the feature's screen opens.
  void OperateFunctionByMissionID(int id) const;
  // Switches whether the hero continues his main quest automatically. Returns the new setting.
  bool Switch_AutoMission_MainLine();
  void RefreshAutoMission() const;  // lets him continue after something else has occupied him
  int stageOnHisWay() const;        // the stage of the story to which the main quest has sent him automatically; 0: none
};
inline PerLogin<QuestLog> MissionInfo;
inline Event<> missionsChanged;       // quests or the ring
inline PerLogin<bool> talksOfQuest;   // an NPC waits for the hero's answer
inline PerLogin<double> readsUntil;   // run time; until then the player reads what an NPC offers
constexpr double secondsToRead = 10;  // before the main quest goes on automatically

// The quest that the hero can take or hand in at this NPC now; nullptr: none.
const QuestRecord* questOfNpc(int npcId);
bool isRingOfNpc(int npcId);  // whether the hero's ring can be taken or handed in at this NPC now
enum QUESTOPERTA { QT_GET = 1, QT_FINISH = 2 };
void sendMsg_9_5(int questId, QUESTOPERTA, const Role& npc);  // takes a quest, or hands it in

// Takes a ring (kind 0), or claims its reward (kind 1) so many times over.
void send_msg_9_22(int kind, const Role& npc, int times);
int tripleClaimPrice(int ringId, bool monthCard);  // in ingots
void send_msg_9_42();                              // finishes the offered ring at once, for its price
// The same for rings of the dragon ridge:
void send_msg_9_43(const Role& npc, int times = 0);  // 0 takes the ring, else claims its reward so many times over
void send_msg_9_45();                                // finishes the ring at once

// Some rings ask for a boss, which waits in an instance.
enum class RingInstance { left, inside, finished };
inline PerLogin<RingInstance> ringInstance;
inline Event<> ringInstanceChanged;

inline Event<int, QUESTSTATUS> questAdvanced;  // the hero has taken a quest, or handed it in
inline Event<> questLeadsFar;                  // a quest sends the hero to a distant map, where he could fly to
inline Event<> pageOpensByItself;              // the main quest is about to open a page that the player hasn't asked for
inline Event<bool> heroStoryTold;              // a new hero fights his first battle; false: it is over
inline Event<double> gatheringTold;            // the hero gathers something for so many seconds; 0: he has stopped
inline PerLogin<bool> isGathering;             // while the bar for it is open

// The rewards of a quest for a hero of this class. Money and experience are items, too.
struct QuestReward {
  int item;
  std::int64_t count;
};
std::vector<QuestReward> questRewards(int questId, int job);
