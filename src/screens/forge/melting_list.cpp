// What the furnace takes, and what it makes of it.
#include "base/screen.h"
#include "screens/forge.h"
#include "screens/kit/item_icon.h"
#include "state/items.h"

namespace {

const Table mydb_ronglianlist_tbl{"ronglianlist"};

struct Line {
  int item;
  std::string name, value;
};
class MeltingRow : public Row<Line> {
 public:
  MeltingRow() : Row("可熔炼道具1") {}
  void draw(const Line& line) override {
    iconIn(widget("icon")).setItemData(line.item);
    write("name", markup(22, itemColour(line.item), line.name));
    write("value", markup(22, COLOR_RICH::Orange, line.value));
  }
};

class Melting_CanList : public Page {
 public:
  Melting_CanList() : Page("可熔炼道具") {
    onTap("close", Sound::close, [this] { close(); });
    std::vector<Line> lines;
    for (const TableRow row : mydb_ronglianlist_tbl)
      lines.push_back({row["道具ID"], row["道具名称"], "熔炼值：" + row["熔炼值"]});
    list("items").show<MeltingRow>(std::move(lines), {.gap = 8});
  }
};
Slot<Melting_CanList> popup;

}  // namespace

NodeRef UI_Melting_CanList() { return popup.open(); }
void CloseUI_Melting_CanList() { popup.close(); }
