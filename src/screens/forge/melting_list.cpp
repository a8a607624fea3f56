// Lists the items that the furnace takes with their values, or the goods for anniversary points.
#include "base/screen.h"
#include "screens/forge.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/word_art.h"
#include "state/items.h"
#include "state/mystery_shops.h"

namespace {

const Table mydb_ronglianlist_tbl{"ronglianlist"};

// Holds finished texts, so that one kind of row can draw both furnace materials and shop goods.
struct Line {
  int item;
  std::string name, value;
};
class MeltingRow : public Row<Line> {
 public:
  MeltingRow() : Row("熔炼1.1") {}
  void draw(const Line& line) override {
    iconIn(widget("icon")).setItemData(line.item);
    write("name", markup(22, itemColour(line.item), line.name));
    write("value", markup(22, COLOR_RICH::Orange, line.value));
  }
};

// The flag given at opening picks the title and the source of the rows. Both lists are read from
// the tables when the page is built.
class Melting_CanList : public Page {
 public:
  explicit Melting_CanList(bool forPoints) : Page("熔炼1") {
    onTap("close", [this] { close(); });
    writeDrawn(*this, "title", forPoints ? "价格列表" : "可熔炼道具", {forPoints ? "task/jiageliebiao" : "juexing/tx_krl"});
    list("items").show<MeltingRow>(forPoints ? goods() : meltable(), {.gap = 8});
  }

 private:
  static std::vector<Line> meltable() {
    std::vector<Line> lines;
    // Takes every row, in the order of the table.
    for (const TableRow row : mydb_ronglianlist_tbl)
      lines.push_back({row["道具ID"], row["道具名称"], "熔炼值：" + row["熔炼值"]});
    return lines;
  }
  static std::vector<Line> goods() {
    constexpr int soldForPoints = 3;
    std::vector<Line> lines;
    // The shop table serves several kinds of shops, so only rows of this type are taken. Names are
    // looked up by item id in the item table.
    for (const TableRow row : mydb_mystershop_tbl)
      if (row["类型"] == soldForPoints)
        lines.push_back({row["物品ID"], mydb_item_base_tbl[row["物品ID"]]["物品名称|szName"], "积分：" + row["积分"]});
    return lines;
  }
};
// Opened through this function, without an argument of its own, the popup shows the furnace's list
// and not the goods.
Slot<Melting_CanList> popup{[] { return popup.open(false); }};

}  // namespace

NodeRef UI_Melting_CanList(bool forPoints) { return popup.open(forPoints); }
// The furnace page calls this when it closes.
void CloseUI_Melting_CanList() { popup.close(); }
