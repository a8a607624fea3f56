// The power climb: quests of several days give points, and points open chests.
#pragma once
#include <map>
#include <set>

#include "base/event.h"
#include "base/per_login.h"

struct PowerClimb {
  enum Stat { running, finished, claimed };
  struct Quest {
    int nCount = 0;
    Stat nStat = running;
  };
  int nPoint = 0, nDay = 0;  // the day counts from 1; 0: not known
  std::set<int> chests;      // the claimed ones, from 1
  std::map<int, Quest> quests;
};
inline PerLogin<PowerClimb> powerClimb;
inline Event<> powerClimbChanged;

void send_msg_2_178(int quest);  // claims a quest's reward
void send_msg_2_179(int chest);  // opens a chest
void send_msg_2_180(int quest);  // finishes or buys a quest for ingots
