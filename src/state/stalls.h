// Stalls, where players sell each other things for ingots.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "state/items.h"

struct StallGoods {
  ItemRecord item;
  int costyb = 0;  // for the whole stack
};

struct StallRecord {
  struct Stall {
    std::string keeper;  // as shown
    int lev = 0;
    std::int64_t onlyId = 0;
    std::vector<StallGoods> items;
  };
  std::int64_t ybret = 0;  // ingots that the hero has earned and can withdraw
  std::vector<StallGoods> myitems;
  std::vector<Stall> otherinfos;          // the hero's own one may be among them
  std::vector<StallGoods> logs, buylogs;  // sold and bought
};
inline PerLogin<std::optional<StallRecord>> stallRecord;  // empty until the server has told it
inline const std::optional<StallRecord>& GetBaiTanGroupData() { return *stallRecord; }
inline PerLogin<bool> IsBaiTaning;  // whether the hero's stall is open
inline Event<> stallsChanged;

// The goods on the hero's stall, or those chosen for the next one while it is closed.
std::vector<StallGoods> stallGoods();
void offer(const ItemRecord&, int ingots);
void takeBack(std::int64_t item);
void SendToServerBAITAN();   // opens the stall
void SendToServerSHOUTAN();  // closes the stall

bool isForStalls(const ItemRecord&);  // whether the item can be sold at a stall
Items getCanSellIemList();            // the items in the bag that can be offered

void askForStalls();
void askForGoodsOf(const std::string& keeper);
void buyFrom(const std::string& keeper, const StallGoods&);
void withdrawStallIncome();
