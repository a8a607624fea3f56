/*
 * Sells goods of the mall in a chosen number. buyAtOnce() checks the daily limit and the money
 * first and explains a refusal, while UI_QuickPurchase() only checks that the goods are known and
 * opens the dialog. The dialog works out the largest number from the money, the limit and the
 * stack, and does so again whenever one of its sources changes. The purchase itself is a message
 * to the server.
 */
#include "base/globals.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/events.h"
#include "screens/items.h"
#include "screens/kit/purchase.h"
#include "screens/shop.h"
#include "state/items.h"
#include "state/known_rows.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White};

class QuickPurchase : public PurchasePage {
 public:
  explicit QuickPurchase(int goods)
      : PurchasePage(mydb_shopmall_tbl[goods]["物品ID|nItemID"], mydb_shopmall_tbl[goods]["商品现价|nCurrCost"]) {
    const TableRow row = mydb_shopmall_tbl[goods];
    const int itemId = row["物品ID|nItemID"], priceType = row["货币类型|btPriceType"];
    write("question", markup(22, COLOR_RICH::White, "请选择要购买的") + markup(22, itemColour(itemId), itemName(itemId)) +
                          markup(22, COLOR_RICH::White, "数量"));
    picture("currency", moneyPicture(priceType));
    // Weapon energy is shown by a widget of its own instead of the currency picture.
    const bool paidInEnergy = priceType == priceInWeaponEnergy;
    showIf(!paidInEnergy, "currency");
    showIf(paidInEnergy, "energy");
    for (Event<>* change : {&heroChanged, &itemsChanged, &shopChanged}) listen(*change, [this, goods] { offerGoods(goods); });
    offerGoods(goods);
  }

 private:
  void offerGoods(int goods) {
    offer(canBuy(goods), [goods](int count) {
      SendMsg_4_19(goods, count);
      // Compares the goods with the ones that the table names for wine. For these, the envoy's
      // page closes as soon as the request is sent, without waiting for the answer.
      if (mydb_quickpurchase_tbl[globalValue(Global::wine)]["商品ID"] == goods) CloseUI_EquipEnvoy();
    });
  }

  // Returns how many the hero can pay for, limited by what the mall still sells him today or else by a stack. It is at least 1,
  // since the server's answer then tells the player what he lacks.
  static int canBuy(int goods) {
    const TableRow row = mydb_shopmall_tbl[goods];
    const double price = row["商品现价|nCurrCost"];
    // Goods without a price would cause a division by zero. They count as 0 affordable, which the
    // last line raises to 1.
    const double affordable = price > 0 ? static_cast<double>(heldMoney(row["货币类型|btPriceType"])) / price : 0;
    const auto limit = ShopInfo->goodList.find(goods);
    // An entry with -1 has no limit, just like goods without an entry.
    const bool limited = limit != ShopInfo->goodList.end() && limit->second.nClientAllTimes != -1;
    // With 5 allowed and 2 already bought, 3 are left.
    const double most = limited ? limit->second.nClientAllTimes - limit->second.nStock
                                : mydb_item_base_tbl[row["物品ID|nItemID"].integer()]["最大叠加数量|dwMaxCount"].number();
    // The fraction is cut off after the minimum is taken: 250 held at a price of 100 give 2.5, and
    // with 3 left the result is 2.
    return std::max(static_cast<int>(std::min(affordable, most)), 1);
  }
};

Slot<QuickPurchase> dialog{[] { return UI_QuickPurchase((*mydb_shopmall_tbl.begin()).key()); }};

}  // namespace

NodeRef UI_QuickPurchase(int goodsId) {
  if (knowsRow(mydb_shopmall_tbl, "shopmall", goodsId)) return dialog.open(goodsId);
  PushMsg("该商品已下架");
  return NodeRef();
}

void buyAtOnce(int goodsId) {
  const auto limits = ShopInfo->goodList.find(goodsId);
  if (limits != ShopInfo->goodList.end()) {
    const auto [most, bought] = limits->second;
    // The limit is checked before the money, so a player who has used it up isn't sent to recharge
    // in vain.
    if (most != -1 && bought >= most) return PushMsg("提升VIP可增加购买次数或明天再试");
  }
  const TableRow goods = mydb_shopmall_tbl[goodsId];
  const int priceType = goods["货币类型|btPriceType"];
  // Enough money for a single piece will do, since the dialog limits the number. What the player
  // is told depends on the currency, and only a lack of ingots leads to the offer to recharge.
  if (heldMoney(priceType) < goods["商品现价|nCurrCost"]) {
    if (priceType == priceInGold) return PushMsg("金币不足，购买失败");
    if (priceType == priceInIngots) return askToRecharge();
    return PushMsg("兑换所需材料不足，购买失败");
  }
  PushUI(UI_QuickPurchase(goodsId));
  // Reached only when the dialog has been requested. After a refusal above, these pages stay open.
  CloseUI_BagItem_GainAll();
}

void askToRecharge() {
  PushUI(UI_CommonTipBox(
      mydb_systemmessage_tbl[1003]["提示内容"],
      {.onOk = [] { PushUI(UI_payMain()); }, .align = Align::centre, .cancelText = white("取消"), .okText = white("充值")}));
}
