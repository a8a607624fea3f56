// Treasures of the dragon ridge: where the hero digs, and the chests in the vault below.
#pragma once
#include <cstdint>
#include <map>

#include "base/event.h"
#include "base/tables.h"

struct TreasureChest {
  bool bGet = false;   // the hero has claimed its content
  bool bfree = false;  // the content is free
  int ntblindex = 0;   // row of the table kuafuxunbao
  int nitemid = 0, nnum = 0;
};
inline const Table mydb_kuafuxunbao_tbl{"kuafuxunbao"};

const std::map<int, TreasureChest>& g_getMoLongLing_TreasureBox();  // the opened chests, by their NPC rows
// The hero has opened a chest. The place of its content, from 1, among the six possible ones.
inline Event<int> treasureFound;
inline Event<> chestsChanged;  // the chests or their prices have changed

void send_msg_28_82(std::int64_t place);    // digs in loose soil, by its id in view
void send_msg_28_96(int chest);             // opens a chest
void send_msg_28_97(int chest, int times);  // claims a chest's content, once or twice over
