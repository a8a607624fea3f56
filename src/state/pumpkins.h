// Pumpkins to be smashed, on a board of three by three. The event runs in two editions, each with its own tables.
#pragma once
#include <array>
#include <map>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/activities.h"

inline const Table mydb_eliminatequest_tbl{"eliminatequest"}, mydb_eliminatequest2_tbl{"eliminatequest2"};
inline const Table mydb_eliminatereward_tbl{"eliminatereward"}, mydb_eliminatereward2_tbl{"eliminatereward2"};
inline const Table& pumpkinQuests(ActivityMenu edition) {
  return edition == ActivityMenu::Pumpkin_Open ? mydb_eliminatequest2_tbl : mydb_eliminatequest_tbl;
}
inline const Table& pumpkinRewards(ActivityMenu edition) {  // by kind
  return edition == ActivityMenu::Pumpkin_Open ? mydb_eliminatereward2_tbl : mydb_eliminatereward_tbl;
}

enum PumpkinKind { squash = 1, pumpkin, silverSkull };

struct PumpkinBoard {
  static constexpr int side = 3;
  std::array<int, side * side> kinds{};  // by row, from the top; 0: not told yet
  std::array<int, 4> smashed{};          // by kind, since its last kill; a hundred are a kill
  bool free = false;                     // whether the next attempt costs nothing
  int times = 0;                         // attempts today
};
inline PerLogin<PumpkinBoard> pumpkins;
inline Event<> pumpkinsChanged;

struct PumpkinPrize {
  int id = 0, count = 1;
  bool forKill = false;
};
inline Event<std::vector<PumpkinPrize>> pumpkinsSmashed;  // the prizes

struct PumpkinQuest {
  int times = 0, status = 0, claimed = 0;  // status: 0 under way, 1 can be claimed, 2 done
};
inline PerLogin<std::map<int, PumpkinQuest>> pumpkinQuestLog;
inline Event<> pumpkinQuestsChanged;
bool canClaimPumpkinQuest(ActivityMenu edition);

void send_msg_2_149();              // asks for the board
Sent send_msg_2_150(int x, int y);  // smashes a pumpkin and its neighbours of the same kind; x and y from 1
void send_msg_2_151();              // asks for the quests
void send_msg_2_152(int quest);     // claims a quest's reward
