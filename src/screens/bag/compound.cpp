// Makes a better item out of several items of one kind.
#include <algorithm>

#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/count_chooser.h"
#include "screens/kit/item_icon.h"
#include "state/amounts.h"
#include "state/compound.h"
#include "state/items.h"

namespace {

constexpr CountForm counts{.cutFill = true, .snaps = true};

class ItemCompound : public Page {
 public:
  // In here `source` is the record that was passed in, while `this->source` is the member with its
  // item id.
  explicit ItemCompound(const ItemRecord& source)
      : Page("道具合成"), stack(source.i64ItemID), source(source.dwBaseID), recipe(mydb_item_synthesis_tbl[this->source]) {
    onTap("close", Sound::close, [this] { close(); });
    // A single product is made from one particular stack, so that request names the stack and the
    // product. For more than one, the request names the item and the count and isn't tied to a
    // stack.
    onTap("compose", [this] {
      if (count.count() > 1) SendMsg_4_24(this->source, count.count());
      else SendMsg_4_22(stack, target());
    });
    tell("source", "source name", this->source);
    tell("product", "product name", target());
    write("rate", markup(24, COLOR_RICH::Yellow, "成功率:" + recipe["成功率|m_unSuccessProbability"] + "%"), Align::centre);
    picture("currency", gold() ? "res/UIEditor/Ostrel/property/iconjinbi.png" : "res/UIEditor/Ostrel/property/iconyuanbao.png");
    showIf(price() > 0, "price");
    listen(itemsChanged, [this] { update(); });
    update();
  }

  // If the stack was used up or has expired, another stack of the same item takes its place.
  void update() override {
    const int held = PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(source);
    // At least 1, because `held` is divided by this number below.
    const int needed = std::max<int>(recipe["合成数量|m_unSrcItemNum"], 1);
    const Items serve = PackageInfo.getUsable(source);
    if (!serve.empty() && std::ranges::find(serve, stack, &ItemRecord::i64ItemID) == serve.end()) stack = serve[0].i64ItemID;
    write("held",
          markup(22, held >= needed ? COLOR_RICH::White : COLOR_RICH::Red, std::to_string(held) + "/" + std::to_string(needed)),
          Align::centre);
    // With 23 held and 5 needed, 4 can be made. The product's stack size is a second limit: if
    // only 3 fit on a stack, 3 is the most.
    const int most = std::min<int>(mydb_item_base_tbl[target()]["最大叠加数量|dwMaxCount"], held / needed);
    grey("compose", most < 1);
    // The upper bound is raised to 1 because std::clamp must not get a bound below the lower one.
    // If nothing can be made, the page therefore shows the count and price for one, with the
    // button grey. A chosen 6 falls to 4 when the material is only enough for 4.
    count.offer(std::max(most, 1), std::clamp(count.count(), 1, std::max(most, 1)));
    tellCount();
  }

 private:
  int target() const { return recipe["获取道具ID|m_unDestItemID"]; }
  std::int64_t gold() const { return recipe["手续铜钱|m_unCostMoney"].integer(); }
  // A fee in gold takes precedence: ingots count only if the gold column is 0. The currency
  // picture follows the same choice, so the two must be changed together.
  std::int64_t price() const { return gold() ? gold() : recipe["手续元宝|m_unCostYB"].integer(); }

  void tell(Tag slot, Tag name, int item) const {
    iconIn(widget(slot)).setItemData(item);
    write(name, markup(20, itemColour(item), g_LimitStrLength(itemName(item), 6)), Align::centre);
  }
  void tellCount() const {
    write("count", std::to_string(count.count()));
    write("price number", std::to_string(inAll(price(), count.count())));
  }

  std::int64_t stack;
  // Must be declared before `recipe`, since members are initialised in this order and the recipe
  // is looked up with it.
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

// Gives an empty reference if the item is gone or has no recipe, so the page is built only for
// items in the synthesis table.
NodeRef UI_ItemCompound(std::int64_t id) {
  const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id);
  return item && mydb_item_synthesis_tbl.has(item->dwBaseID) ? page.open(*item) : NodeRef();
}
