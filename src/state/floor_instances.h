// Instances that the hero climbs floor by floor.
#pragma once
#include <cstdint>
#include <map>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_bossjindi_tbl{"bossjindi"};  // floors of the boss forbidden area
inline const Table mydb_zhenyaota_tbl{"zhenyaota"};  // and of the tower

enum InsSpeType { IST_SKY = 6, IST_BOSSFORBID = 12, IST_WXMJ };  // the tower, the boss forbidden area, the disordered realm

struct FloorProgress {
  int nNowFloors = 0;  // cleared
  int nTotalFloors = 0;
  int nTopFloor = 0;  // the most that he has ever cleared in one climb
};
inline PerLogin<std::map<int, FloorProgress>> FBClassData;  // by kind
inline Event<> floorsChanged;
int floorsOf(int kind);  // as many as its table has, unless the server says something else
bool canGoOn(int kind);   // there is a next floor, and he is strong enough for it

struct PresentFloor {
  int kind = 0;      // 0: he is on none
  int floor = 0;     // 0: the one above those that he has cleared, which may be told behind it
  int seconds = 0;   // that he had for it; 0: as long as its instance lasts
  double since = 0;  // in run time
};
inline PerLogin<PresentFloor> presentFloor;
inline Event<> presentFloorChanged;
inline Event<int, bool, int> floorEnds;  // of this kind; won; in so many seconds, where they count
inline Event<int> towerSwept;       // 0: done

// What a floor of the tower gives to a hero of this class.
struct FloorReward {
  int item;
  std::int64_t count;
};
std::vector<FloorReward> floorRewards(int floor, int job);

void send_msg_20_1(int kind);  // how far he has come
void send_msg_20_3(int kind);  // enters the next floor
void send_msg_20_31();         // goes on to it from the one that he has cleared
void send_msg_20_29(int kind);  // begins the climb anew
Sent SendMsg_7_42(int kind);    // clears all floors up to his best climb
