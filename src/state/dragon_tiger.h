// Dragon and tiger, a draw that costs a ticket of each kind.
#pragma once
#include <cstdint>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/wins.h"

inline const Table mydb_dragonxtight_tbl{"dragonxtight"}, mydb_dragonxtight2_tbl{"dragonxtight2"};

struct DragonTigerTicketRecord {
  int nDragonTicket = 0, nTigerTicket = 0;
  int nDTDayGet = 0, nTTDayGet = 0;  // dragon and tiger tickets gained today
  std::int64_t nDayYB = 0;           // ingots recharged today
  int nItemType = 0;                 // the pool of prizes; 0: not told yet
  WinLog log;

  bool canDraw() const { return nDragonTicket > 0 && nTigerTicket > 0; }
};
inline PerLogin<DragonTigerTicketRecord> dragonTiger;
inline Event<> dragonTigerChanged;
inline Event<int> dragonTigerDrawn;  // the prize's row; 0: there was no draw
void send_msg_2_190();               // asks for the state
Sent send_msg_2_191();               // draws
