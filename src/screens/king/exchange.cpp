// A shop whose goods cost the experience of god suits.
#include <algorithm>

#include "base/screen.h"
#include "screens/king.h"
#include "screens/kit/item_icon.h"
#include "screens/shop.h"
#include "state/items.h"
#include "state/shop.h"

namespace {

// The list order, the price shown and the check before buying all read the price through this
// function, so they agree.
std::int64_t priceOf(int goodsId) { return mydb_shopmall_tbl[goodsId]["商品现价|nCurrCost"].integer(); }

class GoodsRow : public Row<int> {
 public:
  GoodsRow() : Row("王者闯关1.5") {
    onTap("exchange", [this] {
      // A row looks the same whether or not the player can pay, so the check is made at the tap:
      // with a price of 500, 499 gives the message and 500 opens the purchase window.
      if (heldMoney(priceInSuitExp) < priceOf(entry())) return PushMsg("神装经验不足");
      PushUI(UI_QuickPurchase(entry()));
    });
  }
  void draw(const int& goodsId) override {
    const int item = mydb_shopmall_tbl[goodsId]["物品ID|nItemID"];
    iconIn(widget("icon0")).setItemData(item);
    write("name", markup(22, itemColour(item), itemName(item)));
    write("price",
          markup(22, COLOR_RICH::White, "需要神装经验") + markup(22, COLOR_RICH::Orange, std::to_string(priceOf(goodsId))));
  }
};

class GhostSuitExp_Exchange : public Page {
 public:
  GhostSuitExp_Exchange() : Page("王者闯关1") {
    onTap("mask", [this] { close(); });
    std::vector<int> offered;
    for (const TableRow row : mydb_shopmall_tbl)
      if (row["货币类型|btPriceType"] == priceInSuitExp) offered.push_back(row.key());
    // Cheapest first; goods of equal price keep their order in the table.
    std::ranges::stable_sort(offered, {}, priceOf);
    list("goods").show<GoodsRow>(std::move(offered), {.gap = 8});
    // Only the held amount is written again. The rows do not depend on it, so the list is built
    // once.
    listen(itemsChanged, [this] { update(); });
    update();
  }
  void update() override {
    write("held", markup(20, COLOR_RICH::Orange, "当前神装经验:" + std::to_string(heldMoney(priceInSuitExp))));
  }
};

Slot<GhostSuitExp_Exchange> page;

}  // namespace

NodeRef UI_GhostSuitExp_Exchange() { return page.open(); }
