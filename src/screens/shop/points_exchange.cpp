/*
 * Lets the player choose how many times to exchange points for one row of goods, and sends the
 * request with that count.
 */
#include "base/screen.h"
#include "screens/kit/purchase.h"
#include "screens/shop.h"
#include "state/treasure_hunt.h"

namespace {

class ItemGet : public PurchasePage {
 public:
  ItemGet(int row, int most, int leftToday)
      : PurchasePage(mydb_xunbaojifenshop_tbl[row]["物品ID"], mydb_xunbaojifenshop_tbl[row]["消耗积分"], "积分") {
    constexpr int countedUpTo = 999;
    write("question", leftToday > countedUpTo ? "今日可兑换无限次" : "今日可兑换" + std::to_string(leftToday) + "次");
    picture("currency", "res/UIEditor/Ostrel/shop/icon12.png");
    write("take text", "兑换");
    // At least 1 can be chosen, even if `most` is 0.
    offer(std::max(most, 1), [row](int count) { send_msg_2_128(row, count); }, closesWhenBought);
  }
};

Slot<ItemGet> dialog{[] { return UI_ItemGet((*mydb_xunbaojifenshop_tbl.begin()).key(), 20, 20); }};

}  // namespace

NodeRef UI_ItemGet(int row, int most, int leftToday) {
  // The row is checked before the dialog opens, since its constructor reads the item and the price
  // from it.
  return mydb_xunbaojifenshop_tbl.has(row) ? dialog.open(row, most, leftToday) : NodeRef();
}
