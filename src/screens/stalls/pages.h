// The pages behind the tabs of the market.
#pragma once
#include "screens/kit/tab_parts.h"
#include "screens/stalls/goods.h"

// Other players' stalls: the goods of the selected stall, and a search in all of them.
class NearbyStalls : public TabPart {
 public:
  NearbyStalls();
  void update() override;

 private:
  void search();
  void talk() const;  // opens a chat with the selected stall's keeper
  void choose(int filter, int choice);
  void select(const std::string& keeper);

  const std::function<void(const std::string&)> keeperTapped = [this](const std::string& keeper) {
    select(keeper);
    update();
  };
  std::function<bool(const StallGoods&)> wanted;  // the filter of a search; empty: all stalls are listed
  bool isSearch = false;                          // whether the list shows the result of a search
  std::string selected;
  bool selectsFirst = true;
};

// The hero's own stall.
class MyStall : public TabPart {
 public:
  MyStall();
  void update() override;
};

class TradeRecords : public TabPart {
 public:
  TradeRecords();
  void update() override;
};

NodeRef UI_BaiTan_YBGET();  // the hero's earnings, which he can claim there
// Asks the player for the price of an item.
NodeRef UI_SellItemsCFM(const ItemRecord&, std::function<void(int ingots)> onPrice);
