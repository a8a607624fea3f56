/*
 * Fills the item cells of the market's lists and asks the player before he buys an item or takes
 * one back. Both questions share a base page that keeps the item, shows it and handles cancelling,
 * while each adds its own confirmation and watches whether the item is still on a stall. Cells and
 * questions describe an item through the same helpers, so name and price look alike in both. Slots
 * open the questions.
 */
#include "screens/stalls/goods.h"

#include <algorithm>

#include "base/screen.h"
#include "screens/kit/asker.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/price.h"
#include "state/extreme_refine.h"
#include "state/king_equipment.h"
#include "state/known_items.h"

namespace {

using namespace COLOR_RICH;

void describe(const Widgets& widgets, const StallGoods& good) {
  CItemIcon& icon = iconIn(widgets.widget("icon"));
  icon.setItemDataByCItem(good.item);
  icon.setTouchable(false);
  icon.setFightValueUpOrDownIcon();
  widgets.write("name", markup(26, itemColour(good.item), goodName(good.item)));
}

std::string priceOf(const StallGoods& good) {
  return markup(22, PaleGold, "售价：") + markup(22, White, good.costyb) + std::string(ingotPicture);
}

class GoodsQuestion : public Page {
 protected:
  GoodsQuestion(std::string_view title, const StallGoods& asked) : Page("摊位9"), good(asked) {
    write("title", title);
    write("price", priceOf(good));
    describe(*this, good);
    onTap("cancel", [this] { close(); });
  }
  // A copy, because the list that the item came from may be renewed while the question is open.
  const StallGoods good;
};

class ButItems : public GoodsQuestion {
 public:
  // The base constructor has already run describe(), which makes the icon ignore taps, so the icon
  // can only be switched on afterwards.
  explicit ButItems(const StallGoods& good) : GoodsQuestion("购买确认", good) {
    iconIn(widget("icon")).setTouchable(true);  // a tap shows the item's details
    onTap("ok", [this] { buy(); });
  }

 private:
  void buy() {
    constexpr double patience = 3;
    // The buttons are greyed and the timer is set before the seller is looked up, so the page also
    // closes by itself when none is found and the function returns early.
    for (const Tag button : {Tag("cancel"), Tag("ok")}) grey(button);
    after(patience, [this] { close(); });
    const StallRecord::Stall* const stall = seller();
    if (!stall) return PushMsg("购买失败[未找到出售者]，请刷新UI");
    buyFrom(stall->keeper, good);
    // Closes sooner than the timer once the offer has gone from the stalls.
    listen(stallsChanged, [this] {
      if (!seller()) close();
    });
  }

  // Returns the stall that still offers exactly what the player has read, at the same price; nullptr: none.
  const StallRecord::Stall* seller() const {
    // An item read at 450 ingots and now offered at 500 is no match. The pointer leads into the
    // stall record, so it must be used before that record changes, as buy() does.
    if (const std::optional<StallRecord>& record = GetBaiTanGroupData())
      for (const StallRecord::Stall& stall : record->otherinfos)
        for (const StallGoods& offered : stall.items)
          if (offered.item == good.item && offered.costyb == good.costyb) return &stall;
    return nullptr;
  }
};

class CancelSell : public GoodsQuestion {
 public:
  CancelSell(const StallGoods& good, std::function<void()> onConfirm) : GoodsQuestion("物品下架", good) {
    onTap("ok", [this, onConfirm = std::move(onConfirm)] {
      const Asker::Answer answered(asker);
      onConfirm();
      close();
    });
    for (Event<>* change : {&stallsChanged, &itemsChanged})
      listen(*change, [this] {
        if (!isThere()) close();  // the item has been sold or taken back
      });
  }

 private:
  bool isThere() const {
    // The id alone decides, so a changed price or count doesn't close the question.
    return std::ranges::any_of(stallGoods(),
                               [this](const StallGoods& other) { return other.item.i64ItemID == good.item.i64ItemID; });
  }
  Asker asker{*this};
};

const StallGoods sample{{.i64ItemID = 1, .dwBaseID = items::armyBreakerSabre}, 2880};
Slot<ButItems> purchase{[] { return UI_ButItems(sample); }};
Slot<CancelSell> removal{[] { return UI_CancelSell(sample, [] {}); }};

}  // namespace

std::string goodName(const ItemRecord& item) {
  // The affix is looked up only for a positive _Parm8. Without one, the name stands alone, with no
  // dot before it.
  const Cell affix = item._Parm8 > 0 ? awakeningOf(item, item._Parm8)["词缀名称"] : Cell();
  return (affix ? affix + "·" : "") + itemName(item);
}

// The item is read at the tap, since the cell has none yet when it is built. The callback is
// copied because the parameter is only a reference.
GoodsCell::GoodsCell(const std::function<void(const StallGoods&)>& tapped) : Row("摊位2") {
  onTap("choose", [this, tapped] { tapped(entry()); });
}
void GoodsCell::draw(const StallGoods& good) {
  describe(*this, good);
  write("price", priceOf(good));
  showIf(extremeAttribute(good.item).first, "extreme");
}

NodeRef UI_ButItems(const StallGoods& good) { return purchase.open(good); }
NodeRef UI_CancelSell(const StallGoods& good, std::function<void()> onConfirm) {
  return removal.open(good, std::move(onConfirm));
}
