/*
 * Asks before a stack from the bag is sold, and shows its count, price and total.
 * UI_BagItem_Sell() looks the item up by its 64-bit ID; the page then follows the bag and closes
 * when that ID is gone. A yes sells at once, unless the item is equipment that scores higher than
 * the piece worn in its place: then a second question comes first.
 */
#include "base/screen.h"
#include "engine/log.h"
#include "screens/bag.h"
#include "screens/dialogs.h"
#include "state/amounts.h"
#include "state/shop.h"

namespace {

class BagItem_Sell : public Page {
 public:
  explicit BagItem_Sell(const ItemRecord& sold) : Page("背包出售"), item(sold) {
    write("item", markup(24, itemColour(item), itemName(item)));
    listen(itemsChanged, [this] { update(); });
    update();
    for (const Tag button : {Tag("close"), Tag("no")}) onTap(button, Sound::close, [this] { close(); });
    onTap("yes", Sound::close, [this] { sell(); });
  }
  void update() override {
    // The count is read from the bag again, as the copy in `item` keeps the count from the time of
    // opening.
    const std::optional<ItemRecord> held = PackageInfo.getBagItemBy64id(item.i64ItemID);
    if (!held) return close();
    const std::int64_t price = mydb_item_base_tbl[item.dwBaseID]["卖出价格|nSellPrice"];
    write("held", "总数：" + std::to_string(held->dwCount));
    write("price", std::to_string(price));
    write("total", std::to_string(inAll(price, held->dwCount)));
  }

 private:
  void sell() {
    // Captures the ID alone and not the page, because the second question is answered later, when
    // this page may be gone.
    const auto sellNow = [id = item.i64ItemID] {
      SendMsg_4_13(id);
      CloseUI_BagItem_Sell();
    };
    const std::optional<ItemRecord> worn = EquipInfo.wornInPlaceOf(item.dwBaseID);
    if (itemType(item.dwBaseID) == ITEM_TYPE_EQUIP && worn &&
        FightScoreInfo.getFightScoreByItem64ID(worn->i64ItemID) < FightScoreInfo.getFightScoreByItem64ID(item.i64ItemID))
      PushUI(UI_CommonTipBox("当前装备战力高于已佩戴装备，是否继续出售？", {.onOk = sellNow}));
    else sellNow();
  }
  static void CloseUI_BagItem_Sell();

  const ItemRecord item;
};

Slot<BagItem_Sell> dialog{[]() -> NodeRef {
  const Items goods = PackageInfo.getBagGoodsList();
  return goods.empty() ? NodeRef() : dialog.open(goods.front());
}};
void BagItem_Sell::CloseUI_BagItem_Sell() { dialog.close(); }

}  // namespace

NodeRef UI_BagItem_Sell(std::int64_t id) {
  if (const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id)) return dialog.open(*item);
  debugLog("an item that isn't in the bag is to be sold: ", id);
  return {};
}
