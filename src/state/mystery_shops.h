// Shops whose goods the server draws anew from time to time. A shop is known by its row in mystershopsetup.
#pragma once
#include <cstdint>
#include <map>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_mystershopsetup_tbl{"mystershopsetup"}, mydb_mystershop_tbl{"mystershop"};
inline const TableIndex mystershop_tbl_index{mydb_mystershop_tbl, {"物品ID", "数量", "类型"}};

struct MysteryShop {
  struct Goods {
    int cell = 0, itemid = 0, count = 1;
    int times = 0;  // bought since the last refresh
    int type = 0;   // of the shop
    TableRow row() const { return mystershop_tbl_index(itemid, count, type); }
  };
  std::vector<Goods> infos;  // by cell
  std::int64_t time = 0;     // when the goods are drawn anew
};
inline PerLogin<std::map<int, MysteryShop>> MysteryShops;
inline Event<int> mysteryShopChanged;  // the shop

int mysteryShopOf(int mainId);            // the shop of an activity; 0: none
void send_msg_2_130(int shop);            // asks for the goods
Sent send_msg_2_131(int shop);            // draws other goods, for ingots
void send_msg_2_132(int cell, int shop);  // buys
