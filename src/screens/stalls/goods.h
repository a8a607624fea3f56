// An item on a stall, as the lists of the market show it.
#pragma once
#include <functional>

#include "base/row.h"
#include "state/stalls.h"

std::string goodName(const ItemRecord&);  // includes the affix of an awakened item

class GoodsCell : public Row<StallGoods> {
 public:
  explicit GoodsCell(const std::function<void(const StallGoods&)>& tapped);
  void draw(const StallGoods&) override;
};

NodeRef UI_ButItems(const StallGoods&);                                     // the question before the player buys an item
NodeRef UI_CancelSell(const StallGoods&, std::function<void()> onConfirm);  // the question before he takes an item back
