/*
 * Shows the warehouse and the bag on one page and moves an item to the other half when it is
 * tapped. Both halves are described by the entries of `sides`, and one loop in update() fills
 * them. A tap doesn't move the row itself: the page is drawn again when itemsChanged fires.
 */
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/item_icon.h"
#include "state/function_gate.h"
#include "state/items.h"

namespace {

// One half of the page: the warehouse or the bag, with its items and its capacity.
struct Side {
  PackageType package;
  Tag items, capacity, expandButton, nothing;
};
constexpr Side sides[] = {{PackageType::WareHouse, "kept", "kept room", "expand kept", "nothing kept"},
                          {PackageType::Bag, "in bag", "bag room", "expand bag", "nothing in bag"}};

class WareHouseCell : public Row<ItemRecord> {
 public:
  WareHouseCell() : Row("仓库格") {
    // The same cell serves both halves, so the direction depends on where the item lies: out of
    // the warehouse if it is there, otherwise into it.
    onTap("item", [this] {
      if (entry().btLocation == LocationType::WAREHOUSE) takeOff(entry().i64ItemID);
      else SendMsg_3_6(entry().i64ItemID, LocationType::WAREHOUSE);
    });
  }
  void draw(const ItemRecord& item) override {
    iconIn(widget("icon")).setItemDataByCItem(item);
    iconIn(widget("icon")).setTouchable(false);
    showIf(item.onStall, "listed");
    grey("item", item.onStall);  // an item on the stall has to stay in the bag
    write("name", markup(16, itemColour(item), g_LimitStrLength(itemName(item), 6)));
  }
};

class WareHouse : public Page {
 public:
  WareHouse() : Page("仓库") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    // The captured reference stays valid after the loop because it refers to an entry of a static
    // array.
    for (const Side& side : sides) onTap(side.expandButton, [&side] { PushUI(UI_BagCell_Buy(static_cast<int>(side.package))); });
    listen(itemsChanged, [this] { update(); });
    update();
  }

  void update() override {
    for (const Side& side : sides) {
      Items items = inBagOrder(side.package == PackageType::Bag ? PackageInfo.getBagList() : PackageInfo.getWareHouseList());
      const int used = static_cast<int>(items.size()), open = PackageInfo.getOpenGridNum(side.package);
      write(side.capacity, markup(20, used >= open ? COLOR_RICH::Red : COLOR_RICH::Orange,
                                  "容量" + std::to_string(used) + "/" + std::to_string(open)));
      showIf(open < PackageInfo.getTotalGridNum(side.package), side.expandButton);
      showIf(items.empty(), side.nothing);
      // Comes last because the move may empty `items`, which the count and the note above still
      // need.
      list(side.items).renew<WareHouseCell>(std::move(items), {.gap = 4, .perLine = 5});
    }
  }
};

Slot<WareHouse> page;

const FunctionOpener opener{features::warehouse, [] { return UI_WareHouse(); }};

}  // namespace

NodeRef UI_WareHouse() { return page.open(); }
