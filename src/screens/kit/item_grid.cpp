/*
 * Turns a list of items into cells, marks the chosen one, pads the list with empty cells up to the
 * wanted least number and hands it to the grid. A cell draws itself from its entry and on a tap
 * passes the entry's item to the caller's callback.
 */
#include "screens/kit/item_grid.h"

#include <utility>

#include "base/row.h"
#include "engine/picture.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/occupant.h"

namespace {

struct Choice {
  ItemRecord item;  // id 0: the cell is empty
  bool chosen = false;
};

class ItemCell : public Row<Choice> {
 public:
  explicit ItemCell(const std::function<void(const ItemRecord&)>& choose) : Row("选择物品") {
    onTap("item", [this, choose] { choose(entry().item); });
  }
  void draw(const Choice& cell) override {
    occupant.is(cell.item.i64ItemID, root());
    CItemIcon& icon = iconIn(widget("icon"));
    icon.setTouchable(false);
    enable({"item"}, cell.item.i64ItemID);
    icon.setVisible(cell.item.i64ItemID);
    icon.setItemDataByCItem(cell.item);
    showIf(cell.chosen, "chosen");
    showIf(cell.item.i64ItemID && isWorn(cell.item), "worn");
    constexpr std::string_view label = "res/UIEditor/Ostrel/wangzhe/zbbiaoqian.png";
    picture("worn", label);
    // The text stands in for the label where its picture isn't found.
    showIf(!findPicture(label), "worn text");
  }

 private:
  Occupant occupant;
};

}  // namespace

void showItemGrid(ListView grid, const Items& items, std::int64_t chosen, std::function<void(const ItemRecord&)> choose,
                  int least) {
  constexpr float side = 96, gap = 8;
  std::vector<Choice> cells;
  for (const ItemRecord& item : items) cells.push_back({item, item.i64ItemID == chosen});
  if (std::cmp_less(cells.size(), least)) cells.resize(least);
  // The last cell of a line needs no gap behind it, so one gap is added to the width: 512 gives
  // 520 / 104 = 5 cells, where 512 / 104 would give only 4.
  const int perLine = static_cast<int>((grid->size().width + gap) / (side + gap));
  grid.renew<ItemCell>(std::move(cells), {.gap = gap, .perLine = perLine}, std::move(choose));
}
