#include "base/screen.h"
#include "screens/bag.h"
#include "screens/bag/item_actions.h"
#include "screens/kit/item_icon.h"

namespace {

class RecommendedRow : public Row<ItemRecord> {
 public:
  RecommendedRow() : Row("背包三级1.5") {
    onTap(29198, [this] { useItem(entry().i64ItemID); });
  }
  void draw(const ItemRecord& item) override {
    iconIn(widget(10404)).setItemDataByCItem(item);
    const std::string name = itemName(item);
    write(9988, markup(20, itemColour(item), name.substr(0, name.find('_'))));
  }
};

class BagItem_RecommendAll : public Page {
 public:
  BagItem_RecommendAll() : Page("背包三级1") {
    write(19535, markup(25, COLOR_RICH::Orange, "推荐使用"));
    write(58490, "推荐使用");
    onTap(29496, Sound::close, [this] { close(); });
    onTap(18654, [] { useAll(getRecommendItem()); });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  void update() override {
    const Items items = getRecommendItem();
    list(42860).renew<RecommendedRow>(items, {.gap = 8});
    grey(18654, items.empty());
  }
};

Slot<BagItem_RecommendAll> page;

}  // namespace

NodeRef UI_BagItem_RecommendAll() { return page.open(); }
