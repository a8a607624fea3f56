/*
 * Lists the items that getRecommendItem() suggests, lets the player use one or all of them, and
 * rebuilds the list whenever the items, the seven souls or the hero change.
 */
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/item_actions.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/occupant.h"
#include "state/brewing.h"
#include "world/roles.h"

namespace {

class RecommendedRow : public Row<ItemRecord> {
 public:
  RecommendedRow() : Row("背包三级1.5") {
    onTap("use", [this] { useItem(entry().i64ItemID); });
  }
  void draw(const ItemRecord& item) override {
    occupant.is(item.i64ItemID, root());
    iconIn(widget("icon")).setItemDataByCItem(item);
    write("item", markup(20, itemColour(item), itemName(item)));
  }

 private:
  Occupant occupant;
};

class BagItem_RecommendAll : public Page {
 public:
  BagItem_RecommendAll() : Page("背包三级1") {
    write("title", markup(25, COLOR_RICH::Orange, "推荐使用"));
    write("use all text", "推荐使用");
    onTap("close", Sound::close, [this] { close(); });
    // Fetches the suggestions again at the tap instead of using the list that was drawn, so the
    // current ones are used.
    onTap("use all", [] { useAll(getRecommendItem()); });
    for (Event<>* change : {&itemsChanged, &sevenSoulsChanged, &heroChanged}) listen(*change, [this] { update(); });
    update();
  }

  void update() override {
    const Items items = getRecommendItem();
    list("items").renew<RecommendedRow>(items, {.gap = 8});
    showIf(items.empty(), "nothing");
    // An empty list greys the button, as there is nothing for it to use.
    grey("use all", items.empty());
  }
};

Slot<BagItem_RecommendAll> page;

}  // namespace

NodeRef UI_BagItem_RecommendAll() { return page.open(); }
