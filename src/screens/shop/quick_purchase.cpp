#include "base/screen.h"
#include "screens/items.h"
#include "screens/kit/count_chooser.h"
#include "screens/kit/item_icon.h"
#include "state/shop.h"

namespace {

constexpr CountForm counts{.minus = 6462, .plus = 11591, .track = 47490, .knob = 7374, .fill = 21688, .holds = true};
constexpr int buyButton = 41556;

class QuickPurchase : public Page {
 public:
  explicit QuickPurchase(int goodsId) : Page("商城06"), goods(goodsId) {
    const TableRow row = mydb_shopmall_tbl[goods];
    const int itemId = row["物品ID|nItemID"], priceType = row["货币类型|btPriceType"];
    price = row["商品现价|nCurrCost"];
    iconIn(widget(1)).setItemData(itemId);
    write(25818, markup(22, COLOR_RICH::White, "请选择要购买的") + markup(22, itemColour(itemId), itemName(itemId)) +
                     markup(22, COLOR_RICH::White, "数量"));
    picture(7301, moneyPicture(priceType));

    const int most = canBuy(itemId, priceType);
    count.offer(most);
    update();
    grey(buyButton, most < 1);
    for (const int button : {19557, 36644}) onTap(button, Sound::close, [this] { close(); });
    onTap(buyButton, Sound::close, [this] {
      if (count.count() < 1) return;
      SendMsg_4_19(goods, count.count());
      close();
    });
  }

  void update() override {
    write(23588, numberText(price * count.count()));
    write(56771, "数量：" + std::to_string(count.count()));
  }

 private:
  // What he can pay, and what the mall still sells him; else one stack.
  int canBuy(int itemId, int priceType) const {
    const double affordable = price > 0 ? static_cast<double>(heldMoney(priceType)) / price : 0;
    const auto limit = ShopInfo->goodList.find(goods);
    const bool limited = limit != ShopInfo->goodList.end() && limit->second.nClientAllTimes != -1;
    const double most = limited ? limit->second.nClientAllTimes - limit->second.nStock
                                : mydb_item_base_tbl[itemId]["最大叠加数量|dwMaxCount"].number();
    return static_cast<int>(std::min(affordable, most));
  }

  const int goods;
  double price = 0;
  CountChooser count{*this, counts, [this](int) { update(); }};
};

Slot<QuickPurchase> dialog{[] { return UI_QuickPurchase((*mydb_shopmall_tbl.begin()).key()); }};

}  // namespace

NodeRef UI_QuickPurchase(int goodsId) { return mydb_shopmall_tbl.has(goodsId) ? dialog.open(goodsId) : NodeRef(); }
