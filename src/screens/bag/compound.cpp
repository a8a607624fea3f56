// Makes something better out of several items of one kind.
#include <algorithm>

#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/count_chooser.h"
#include "screens/kit/item_icon.h"
#include "state/amounts.h"
#include "state/item_synthesis.h"
#include "state/items.h"

namespace {

constexpr int compose = 34268, sourceSlot = 32209, sourceName = 6017, heldText = 51052, targetSlot = 59058, targetName = 7981,
              rateText = 23226, countText = 33892, costRow = 51244, currency = 38193, costText = 12685;
constexpr CountForm counts{.minus = 43811, .plus = 4107, .track = 37576, .knob = 26890, .fill = 8683, .cutFill = true};

class ItemCompound : public Page {
 public:
  explicit ItemCompound(const ItemRecord& source)
      : Page("道具合成"), stack(source.i64ItemID), source(source.dwBaseID), recipe(mydb_item_synthesis_tbl[this->source]) {
    onTap(4056, Sound::close, [this] { close(); });
    onTap(compose, [this] { count.count() > 1 ? SendMsg_4_24(this->source, count.count()) : SendMsg_4_22(stack, target()); });
    tell(sourceSlot, sourceName, this->source);
    tell(targetSlot, targetName, target());
    write(rateText, markup(24, COLOR_RICH::Yellow, "成功率:" + recipe["成功率|m_unSuccessProbability"] + "%"), Align::centre);
    picture(currency, gold() ? "res/UIEditor/Ostrel/property/iconjinbi.png" : "res/UIEditor/Ostrel/property/iconyuanbao.png");
    showIf(price() > 0, costRow);
    listen(itemsChanged, [this] { update(); });
    update();
  }

  // The stack may have gone into what was made; others of its kind serve as well.
  void update() override {
    const int held = PackageInfo.getBagItemNumNotInBaiTan(source), needed = std::max<int>(recipe["合成数量|m_unSrcItemNum"], 1);
    for (const ItemRecord& item : PackageInfo.getBagList())
      if (!PackageInfo.getBagItemBy64id(stack) && item.dwBaseID == source && !item.onStall) stack = item.i64ItemID;
    write(heldText, markup(22, held >= needed ? COLOR_RICH::White : COLOR_RICH::Red, std::to_string(held) + "/" + std::to_string(needed)),
          Align::centre);
    const int most = std::min<int>(mydb_item_base_tbl[target()]["最大叠加数量|dwMaxCount"], held / needed);
    grey(compose, most < 1);
    count.offer(std::max(most, 1), std::clamp(count.count(), 1, std::max(most, 1)));
    tellCount();
  }

 private:
  int target() const { return recipe["获取道具ID|m_unDestItemID"]; }
  std::int64_t gold() const { return recipe["手续铜钱|m_unCostMoney"].integer(); }
  std::int64_t price() const { return gold() ? gold() : recipe["手续元宝|m_unCostYB"].integer(); }

  void tell(int slot, int name, int item) const {
    iconIn(widget(slot)).setItemData(item);
    write(name, markup(20, itemColour(item), g_LimitStrLength(itemName(item), 6)), Align::centre);
  }
  void tellCount() const {
    write(countText, std::to_string(count.count()));
    write(costText, std::to_string(inAll(price(), count.count())));
  }

  std::int64_t stack;
  const int source;
  const TableRow recipe;
  CountChooser count{*this, counts, [this](int) { tellCount(); }};
};

Slot<ItemCompound> page{[]() -> NodeRef {
  for (const ItemRecord& item : PackageInfo.getBagGoodsList())
    if (mydb_item_synthesis_tbl.has(item.dwBaseID)) return UI_ItemCompound(item.i64ItemID);
  return {};
}};

}  // namespace

NodeRef UI_ItemCompound(std::int64_t id) {
  const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id);
  return item && mydb_item_synthesis_tbl.has(item->dwBaseID) ? page.open(*item) : NodeRef();
}
