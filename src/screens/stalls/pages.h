// What the tabs of the market show.
#pragma once
#include "screens/kit/tab_parts.h"
#include "screens/stalls/goods.h"

// The stalls of others: what lies on one of them, and who has what the player looks for.
class NearbyStalls : public TabPart {
 public:
  NearbyStalls();
  void update() override;

 private:
  void search();
  void talk() const;  // with the keeper
  void choose(int filter, int choice);
  void select(const std::string& keeper);

  const std::function<void(const std::string&)> keeperTapped = [this](const std::string& keeper) {
    select(keeper);
    update();
  };
  std::function<bool(const StallGoods&)> wanted;  // nothing: all stalls are listed
  bool isSearch = false;                          // for words, until it is cleared
  std::string selected;
  bool selectsFirst = true;
};

// The hero's own one.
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

NodeRef UI_BaiTan_YBGET();  // what the hero has earned, before he takes it
// How many ingots he wants for an item.
NodeRef UI_SellItemsCFM(const ItemRecord&, std::function<void(int ingots)> onPrice);
