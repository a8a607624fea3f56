// Hunting for treasures: each hunt costs ingots, finds something, and gives a point for the points' mall.
#pragma once
#include <map>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "state/items.h"
#include "state/known_items.h"

inline const Table mydb_xunbao_tbl{"xunbao"};               // what can be found, the rarest first
inline constexpr int huntingPoints = items::huntingPoints;  // the item that stands for them

struct TreasureHunt {
  int discount = 10;                                                                  // tenths of the price that are left
  std::int64_t price(int times) const { return 2 * std::int64_t{times} * discount; }  // ingots
};
inline PerLogin<TreasureHunt> treasureHuntInfo;
inline Event<> treasureHuntChanged;
inline Event<std::vector<ChestItem>> treasuresFound;  // empty: refused

void huntTreasures(int times);

inline const Table mydb_xunbaojifenshop_tbl{"xunbaojifenshop"};  // the goods of the points' mall
inline PerLogin<std::map<int, int>> pointsExchanged;             // today's exchanges, by row
inline Event<> pointsExchangedTold;
void send_msg_2_128(int row, int count);  // exchanges points for this row
