// A good as stalls show it.
#pragma once
#include <functional>

#include "base/row.h"
#include "state/stalls.h"

std::string goodName(const ItemRecord&);  // with what its awakening has made of it

class GoodsCell : public Row<StallGoods> {
 public:
  explicit GoodsCell(const std::function<void(const StallGoods&)>& tapped);
  void draw(const StallGoods&) override;
};

NodeRef UI_ButItems(const StallGoods&);                                     // asks before it is bought
NodeRef UI_CancelSell(const StallGoods&, std::function<void()> onConfirm);  // before it is taken back
