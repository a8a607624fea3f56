// The merit shop.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_zhenbaoge_tbl{"zhenbaoge"};

struct MeritShop {
  std::map<int, int> boughtToday;  // the number of purchases, by goods
};
inline PerLogin<MeritShop> MeritShopInfo;
inline Event<> meritShopChanged;

void SendMsg_3_61(int goodsId, int consumption, int count);  // buys
