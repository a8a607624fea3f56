// The instances that the hero enters: what he has cleared in them, and the one that he is in.
#pragma once
#include <array>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_pinsinfo_tbl{"pinsinfo"};
inline const Table mydb_pinsprize_tbl{"pinsprize"};
inline const Table mydb_instanceinfo_tbl{"instanceinfo"};
inline const TableIndex pinsinfo_tbl_index{mydb_pinsinfo_tbl, {"挂接副本"}};  // by instance

// Stages stand in sub-chapters, and these in main chapters, each with a story and an elite line. A stage's only
// id is its row of the table pinsinfo. Places count from 1, difficulties from 0.
enum StageKind { storyLine = 0, eliteLine = 1 };

struct Instances {
  std::map<int, int> nHard;               // the highest difficulty that he has cleared, by only id
  std::set<std::pair<int, int>> claimed;  // spirit rewards, by sub-chapter and place

  struct Stage {
    int onlyId = 0, difficulty = 0;
    double endsAt = 0;  // of the run time
    std::optional<double> decidedAt = {};  // likewise: he has won or lost
  };
  std::optional<Stage> current;  // that he is in
  std::optional<Stage> getCurFBOnlyID() const { return current; }
  int clearedDifficulty(int onlyId) const;  // below 0: none

  static int mainChapters();
  static const std::vector<int>& SubIDList(int main, int kind);
  static std::vector<int> stages(int main, int kind, int subId);
  static int getOnlyIndex(int main, int kind, int subIndex, int stage);  // 0: no such stage
  static Cell getData_pinsinfo(int main, int kind, int subIndex, int stage, std::string_view column);
  static int subIndexOf(int onlyId);              // the place of its sub-chapter
  static int stageIndexOf(int onlyId);            // its place in there
  static int getNextStageOnlyID(int onlyId);      // 0 behind the last one

  // That the stage before is cleared, that the linked sub-chapter is, and that his level is enough.
  std::array<bool, 3> getConditionOpenStage(int main, int kind, int subIndex, int stage, int difficulty = 0) const;
  // Whether he may enter it; if told to, says why he may not.
  bool getbOpenStage(int main, int kind, int subIndex, int stage, int difficulty, bool tells = false) const;

  // Each difficulty of a stage that he clears earns a spirit for its sub-chapter.
  int getLiqingNumByID(int main, int kind, int subId) const;
  static int possibleSpirits(int main, int kind, int subId);
  static std::vector<TableRow> spiritRewards(int subId);
  bool getLingqiPrizeByID(int subId, int place) const { return claimed.contains({subId, place}); }
};
inline PerLogin<Instances> InstanceInfo;
inline Event<> stagesChanged;  // cleared, or a reward is claimed

void SendMsg_2_91(int onlyId, int difficulty = 0);  // challenges a stage; the server takes him into it
void SendMsg_2_9();                               // the camera has flown over it
void SendMsg_2_98(int subId, int place);            // claims a spirit reward
void sweepStage(int onlyId, int difficulty, int times);
void SendMsg_20_69();  // buys one more challenge of the elite stages
void send_msg_7_35();  // leaves the instance, whichever it is

// --- What the server tells of a stage
inline Event<bool> inStage;            // whether the hero is in one; told anew when its time is
inline Event<> stageBegins;            // the hero has come into one
void leaveStage();                     // the hero has left it, whatever the server tells
inline Event<int, int> waveComes;      // from 1, of how many
inline Event<int> waveCountsDown;      // seconds until it comes
struct WaveNews {
  int wave = 0, waves = 0;
  double comesAt = 0, toldAt = 0;  // in run time
};
inline PerLogin<WaveNews> waveNews;  // the same, for who comes later: a stage's first wave may be told before it
inline Event<std::string, std::string, std::string> sceneWords;  // who speaks, his words, and his face

struct Drop {
  int itemid, itemcount;
};
struct StageGains {
  int subindex = 1;  // of a sweep's runs, from 1
  std::int64_t gold = 0, exp = 0, soul = 0;
  std::vector<Drop> items;
};
inline Event<int, StageGains> stageWon;  // by its only id
inline Event<> stageLost;
inline Event<std::vector<StageGains>, int> stageSwept;  // with a code: 6, the bag is full
