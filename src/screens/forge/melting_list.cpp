// What the furnace takes, and what it makes of it; or the goods that a festival sells for points.
#include "base/screen.h"
#include "screens/forge.h"
#include "screens/kit/item_icon.h"
#include "state/items.h"

namespace {

const Table mydb_ronglianlist_tbl{"ronglianlist"}, mydb_mystershop_tbl{"mystershop"};

struct Line {
  int item;
  std::string name, value;
};
class MeltingRow : public Row<Line> {
 public:
  MeltingRow() : Row("熔炼1.1") {}
  void draw(const Line& line) override {
    iconIn(widget(1)).setItemData(line.item);
    write(2, markup(22, itemColour(line.item), line.name));
    write(3, markup(22, COLOR_RICH::Orange, line.value));
  }
};

class Melting_CanList : public Page {
 public:
  explicit Melting_CanList(bool forPoints) : Page("熔炼1") {
    onTap(1, Sound::close, [this] { close(); });
    std::vector<Line> lines;
    constexpr int soldForPoints = 3;
    if (forPoints) {
      for (const TableRow row : mydb_mystershop_tbl)
        if (row["类型"] == soldForPoints)
          lines.push_back({row["物品ID"], mydb_item_base_tbl[row["物品ID"].integer()]["物品名称|szName"],
                           "积分：" + row["积分"]});
    } else {
      for (const TableRow row : mydb_ronglianlist_tbl)
        lines.push_back({row["道具ID"], row["道具名称"], "熔炼值：" + row["熔炼值"]});
    }
    write(3, forPoints ? "价格列表" : "可熔炼道具");
    list(2).show<MeltingRow>(std::move(lines), {.gap = 8});
  }
};
Slot<Melting_CanList> popup{[] { return UI_Melting_CanList(); }};

}  // namespace

NodeRef UI_Melting_CanList(bool forPoints) { return popup.open(forPoints); }
void CloseUI_Melting_CanList() { popup.close(); }
