// Instances that the hero clears floor by floor.
#pragma once
#include <cstdint>
#include <map>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_bossjindi_tbl{"bossjindi"};  // floors of the boss forbidden area
inline const Table mydb_zhenyaota_tbl{"zhenyaota"};  // floors of the tower

enum InsSpeType { IST_SKY = 6, IST_BOSSFORBID = 12, IST_WXMJ };  // the tower, the boss forbidden area, the disordered realm

struct FloorProgress {
  int nNowFloors = 0;  // floors cleared in the present climb
  int nTotalFloors = 0;
  int nTopFloor = 0;  // the most floors that the hero has ever cleared in one climb
};
inline PerLogin<std::map<int, FloorProgress>> FBClassData;  // by kind
inline Event<> floorsChanged;
int floorsOf(int kind);  // the number of floors; what the server tells comes before the table
bool canGoOn(int kind);  // whether there is a next floor and the hero is strong enough for it

struct PresentFloor {
  int kind = 0;      // 0: the hero is on no such floor
  int floor = 0;     // 0: the one after the cleared ones, whose number may be told later
  int seconds = 0;   // time limit; 0: that of the instance
  double since = 0;  // run time
};
inline PerLogin<PresentFloor> presentFloor;
inline Event<> presentFloorChanged;
inline Event<int, bool, int> floorEnds;  // the kind, whether the hero has won, and the seconds that he took, where they count
inline Event<int> towerSwept;            // 0: success

// The rewards of a floor of the tower for a class.
struct FloorReward {
  int item;
  std::int64_t count;
};
std::vector<FloorReward> floorRewards(int floor, int job);

void send_msg_20_1(int kind);   // asks for the progress
void send_msg_20_3(int kind);   // enters the next floor
void send_msg_20_31();          // goes from a cleared floor to the next one
void send_msg_20_29(int kind);  // starts again from the first floor
Sent SendMsg_7_42(int kind);    // sweeps all floors up to the highest that was ever cleared
