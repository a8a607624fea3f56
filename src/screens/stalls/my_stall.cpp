/*
 * Shows what the hero can sell beside what he has on his stall, and lets him move items between
 * the two. A tap on a bag item asks for a price and then offers the item; a tap on a stall item
 * asks for confirmation and then takes it back. The lists aren't changed by these taps but rebuilt
 * in update() from the bag and the stall goods.
 */
#include <algorithm>

#include "base/screen.h"
#include "engine/utf8.h"
#include "screens/kit/asker.h"
#include "screens/kit/item_icon.h"
#include "screens/stalls/pages.h"
#include "state/extreme_refine.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

constexpr int room = 8;

struct BagItem {
  ItemRecord item;
  bool listed;
};

class BagCell : public Row<BagItem> {
 public:
  BagCell() : Row("摊位5") {
    onTap("choose", [this] {
      // An item already on the stall ignores the tap, so it can't be offered twice. The callback
      // holds its own copy of the item, because the row may show another one by the time a price
      // is entered.
      if (!entry().listed) PushUI(UI_SellItemsCFM(entry().item, [item = entry().item](int ingots) { offer(item, ingots); }));
    });
  }
  void draw(const BagItem& shown) override {
    CItemIcon& icon = iconIn(widget("icon"));
    icon.setItemDataByCItem(shown.item);
    icon.setTouchable(false);
    icon.setFightValueUpOrDownIcon();
    write("name", markup(18, itemColour(shown.item), g_LimitStrLength(goodName(shown.item), 5)));
    showIf(shown.listed, "listed");
    showIf(extremeAttribute(shown.item).first, "extreme");
  }
};

// Reads a price, also in the full-width digits of Chinese input methods. Returns 0 for anything but a whole number, since "2万"
// must not be sold for 2.
int numberIn(std::string_view words) {
  std::string digits;
  while (!words.empty()) {
    char32_t character = takeCharacter(words);
    // Moves a full-width digit onto its ASCII twin: '３' is U+FF13, and subtracting U+FF10 - U+0030
    // gives U+0033, '3'. So "２5" is read as 25.
    if (character >= U'０' && character <= U'９') character -= U'０' - U'0';
    // One foreign character voids the whole text, so "-5", "1.5" and "1 000" all give 0.
    if (character < '0' || character > '9') return 0;
    addCharacter(digits, character);
  }
  return Cell(digits);
}

class SellItemsCFM : public Page {
 public:
  // Keeps only the item's id and looks the item up again at each update, so the dialog doesn't
  // show an outdated record.
  SellItemsCFM(const ItemRecord& item, std::function<void(int)> onPrice) : Page("摊位定价"), id(item.i64ItemID) {
    for (const Tag button : {Tag("close"), Tag("cancel")}) onTap(button, [this] { close(); });
    onTap("ok", [this, onPrice = std::move(onPrice)] {
      const std::string& words = widget<Edit>("price")->text();
      const int ingots = numberIn(words);
      // Covers both a typed 0 and text that numberIn() rejects. The dialog stays open, so the
      // player can correct his input.
      if (ingots < 1) return PushMsg(words.empty() ? "请输入售价" : "售价只能是大于0的数字");
      const Asker::Answer answered(asker);
      close();
      onPrice(ingots);
    });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  // Shows the present stack, since the whole stack is sold and its count may change while the dialog is open.
  void update() override {
    const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(id);
    // The item has left the bag, so there is nothing to price any more.
    if (!item) return close();
    iconIn(widget("icon")).setItemDataByCItem(*item);
    iconIn(widget("icon")).setTouchable(false);
    write("name", markup(24, itemColour(*item), goodName(*item)));
    showIf(item->dwCount > 1, "whole");
  }

 private:
  Asker asker{*this};
  const std::int64_t id;
};

// Called without an item, the slot takes the first one that can be sold, or opens nothing if there
// is none.
Slot<SellItemsCFM> price{[]() -> NodeRef {
  const Items items = getCanSellIemList();
  return items.empty() ? NodeRef() : UI_SellItemsCFM(items.front(), [](int) {});
}};

void askBack(const StallGoods& good) {
  PushUI(UI_CancelSell(good, [id = good.item.i64ItemID] { takeBack(id); }));
}

}  // namespace

MyStall::MyStall() : TabPart("摊位4") {
  write("title", plainText(PlayerPool.getHero()->fullname) + "的摊位");
  for (const Tag rows : {Tag("bag"), Tag("goods")}) list(rows)->showBar(false);
}

void MyStall::update() {
  std::vector<StallGoods> onSale = stallGoods();
  // The count is that of the goods only while the stall is open; a closed stall shows 0, whatever
  // stallGoods() holds.
  write("count", *IsBaiTaning ? markup(22, Green, std::to_string(onSale.size()) + "/" + std::to_string(room) + " 摆摊中")
                              : markup(22, White, "0/" + std::to_string(room) + " 未摆摊"));
  std::vector<BagItem> items;
  for (const ItemRecord& item : getCanSellIemList()) {
    const auto isIt = [&](const StallGoods& good) { return good.item.i64ItemID == item.i64ItemID; };
    items.push_back({item, std::ranges::any_of(onSale, isIt)});
  }
  list("bag").renew<BagCell>(std::move(items), {.gap = 6, .perLine = 3});
  showIf(onSale.empty(), "nothing");
  // Must come last: onSale is moved away here, while the marks in the bag and the "nothing" text
  // above still read it.
  list("goods").renew<GoodsCell>(std::move(onSale), {.gap = 4, .perLine = 2}, std::function(askBack));
}

NodeRef UI_SellItemsCFM(const ItemRecord& item, std::function<void(int)> onPrice) { return price.open(item, std::move(onPrice)); }
