// The instances of the hero: the stages that he has cleared, and the instance in which he is.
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
inline const TableIndex pinsinfo_tbl_index{mydb_pinsinfo_tbl, {"挂接副本"}};  // finds stages by their instance

// Main chapters consist of sub-chapters, and these of stages. Each chapter has a story line and an elite line. A stage's only id
// is its row of the table pinsinfo. Places count from 1, difficulties from 0.
enum StageKind { storyLine = 0, eliteLine = 1 };

struct Instances {
  std::map<int, int> nHard;               // the highest difficulty that the hero has cleared, by only id
  std::set<std::pair<int, int>> claimed;  // claimed spirit rewards, by sub-chapter and place

  struct Stage {
    int onlyId = 0, difficulty = 0;
    double endsAt = 0;                     // run time
    std::optional<double> decidedAt = {};  // run time at which the hero has won or lost
  };
  std::optional<Stage> current;  // the stage in which he is
  std::optional<Stage> getCurFBOnlyID() const { return current; }
  int clearedDifficulty(int onlyId) const;  // the highest one; below 0: none

  static int mainChapters();
  static const std::vector<int>& SubIDList(int main, int kind);
  static std::vector<int> stages(int main, int kind, int subId);
  static int getOnlyIndex(int main, int kind, int subIndex, int stage);  // 0: no such stage
  static Cell getData_pinsinfo(int main, int kind, int subIndex, int stage, std::string_view column);
  static int subIndexOf(int onlyId);          // the place of its sub-chapter in the main chapter
  static int stageIndexOf(int onlyId);        // its place in the sub-chapter
  static int getNextStageOnlyID(int onlyId);  // 0 after the last one

  // The three conditions for entering a stage: the previous stage is cleared, the linked sub-chapter is cleared, and the hero's
  // level is high enough.
  std::array<bool, 3> getConditionOpenStage(int main, int kind, int subIndex, int stage, int difficulty = 0) const;
  std::array<bool, 3> getConditionOpenStage(int onlyId, int difficulty, int heroLevel) const;
  // Whether the hero can enter a stage. With `tells`, the player reads why not.
  bool getbOpenStage(int main, int kind, int subIndex, int stage, int difficulty, bool tells = false) const;

  // The spirits of a sub-chapter: one for each difficulty of a stage that the hero has cleared.
  int getLiqingNumByID(int main, int kind, int subId) const;
  static int possibleSpirits(int main, int kind, int subId);
  static std::vector<TableRow> spiritRewards(int subId);
  bool getLingqiPrizeByID(int subId, int place) const { return claimed.contains({subId, place}); }
};
inline PerLogin<Instances> InstanceInfo;
inline Event<> stagesChanged;  // a stage was cleared, or a reward claimed

void SendMsg_2_91(int onlyId, int difficulty = 0);  // enters a stage
void SendMsg_2_9();                                 // tells the server that the camera flight at the beginning has ended
void SendMsg_2_98(int subId, int place);            // claims a spirit reward
void sweepStage(int onlyId, int difficulty, int times);
void SendMsg_20_69();  // buys another entry to the elite stages
void send_msg_7_35();  // leaves an instance of any kind

// --- Events of stages
inline Event<bool> inStage;        // whether the hero is in a stage; also raised when its end time is told
inline Event<> stageBegins;        // the hero has entered a stage
void leaveStage();                 // forgets the present stage, even if the server hasn't told its end
inline Event<int, int> waveComes;  // the wave, counted from 1, and the number of waves
inline Event<int> waveCountsDown;  // seconds until the next wave
struct WaveNews {
  int wave = 0, waves = 0;
  double comesAt = 0, toldAt = 0;  // run times
};
// The last announcement, for panels that open later. The first wave may be told before the stage.
inline PerLogin<WaveNews> waveNews;
inline Event<std::string, std::string, std::string> sceneWords;  // the speaker's name, his words, and his portrait

struct Drop {
  int itemid, itemcount;
};
struct StageGains {
  int subindex = 1;  // number of the run within a sweep, from 1
  std::int64_t gold = 0, exp = 0, soul = 0;
  std::vector<Drop> items;
};
inline Event<int, StageGains> stageWon;  // the stage's only id, and what it has brought
inline Event<> stageLost;
inline Event<std::vector<StageGains>, int> stageSwept;  // the gains of each run, and a code: 6 means that the bag is full
