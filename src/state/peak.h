// Growth beyond the hero's highest level: peak levels and the points that they bring, rune seals, and the peak awakening.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "state/growing.h"

inline const Table mydb_peakexp_tbl{"peakexp"};

extern const Growing peakLevel;
struct BreakthroughStones {
  int item = 0, count = 0;  // the price of certain success; 0: not offered for this level
};
BreakthroughStones stonesForNextPeak(const TableRow& step = peakLevel.next());
void send_msg_pbQueryPeakLevelUp(bool useStones);

// Points to place on the peak's dragon veins.
enum PeakPointType { EPPT_NORMAL, EPPT_SEASON };
struct PeakPoints {
  int total = 0;
  std::vector<int> placed;  // by place in veinsOf()
  std::int64_t lastReset = 0;
  int resetsToday = 0;

  int free() const;
  int at(int place) const { return place < std::ssize(placed) ? placed[place] : 0; }
  bool operator==(const PeakPoints&) const = default;
};
struct PeakRecord {
  std::array<PeakPoints, 2> points;
  std::map<int, int> fuyinselect;  // seals by skill; 0: none
};
inline PerLogin<PeakRecord> PeakInfo;
inline Event<PeakPointType> peakPointsChanged;
inline Event<> peakSealsChanged;

std::vector<TableRow> veinsOf(PeakPointType);                                      // in the order in which they are shown
Attributes eachPoint(const TableRow& vein, int job);                               // the attributes that one point gives
bool isPeakSeason();                                                               // whether season points can be placed now
bool hasPeakPoints();                                                              // whether points of any type can be placed now
void send_msg_pbQueryPeakPointSet(PeakPointType, const std::map<int, int>& more);  // by place
void send_msg_pbQueryPeakPointReset(PeakPointType);

const std::vector<TableRow>& sealsOf(int job);  // two for each of three skills
void send_msg_pbQueryPeakFuyinSet(int skill, int seal);

// Seven stars, and the spirit that can't rise above the lowest of them.
constexpr int peakStars = 7, peakSpirit = 7;
extern const Growing peakAwakening;
int lowestStar();
int warIntent();
void send_msg_pbQueryGardePeakjuexing(int position);
