// Treasures of the dragon ridge: where the hero digs, and the chests in the vault below.
#pragma once
#include <cstdint>
#include <map>

#include "base/event.h"
#include "base/tables.h"

struct TreasureChest {
  bool bGet = false;   // he has had what was in it
  bool bfree = false;  // he may have it for nothing
  int ntblindex = 0;   // row of the table kuafuxunbao
  int nitemid = 0, nnum = 0;
};
inline const Table mydb_kuafuxunbao_tbl{"kuafuxunbao"};

const std::map<int, TreasureChest>&
g_getMoLongLing_TreasureBox();  // those that he has opened, by their NPC rows
// He has opened one. What it holds is at this place among the six things that it may hold, from 1.
inline Event<int> treasureFound;
inline Event<> chestsChanged;  // what he pays for them as well

void send_msg_28_82(std::int64_t place);  // digs there
void send_msg_28_96(int chest);  // opens it
void send_msg_28_97(int chest, int times);  // claims what was in it
