// The mine cave of the spring, where ores are dug, and the office that appraises and exchanges them.
#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/items.h"

inline const Table mydb_caikuang_tbl{"caikuang"}, mydb_duihuan_tbl{"duihuan"};  // when new ores appear; what can be had for ores

struct MiningMapRecord {
  int ores = 0, rareOres = 0;  // ores that are left in the cave
  int digtimes = 0;            // ores that the hero can still dig today
  bool bossalive = false;
  std::int64_t bossrefreshtime = 0;
};
inline PerLogin<std::optional<MiningMapRecord>> mineAround;  // the cave in which the hero is; empty: he is elsewhere
inline Event<> springMineChanged;
int secondsUntilOres();  // until new ores appear

struct MineOffice {
  int highestLevel = 0;  // of the server's players
  std::map<int, int> exchanged;
};
inline PerLogin<MineOffice> mineOffice;
inline Event<> mineOfficeChanged;

Items getBagMineItem();  // ores in the bag

void Send_Msg_21_11();  // asks for the office's state
void send_msg_stQuerySpringMineEnter();
Sent send_msg_stSpringMineIdentify(std::int64_t ore);
void send_msg_stCommonItemExchange(int exchange);
void digOre(int npcId);
