/*
 * Builds columns of feature buttons from a table and keeps them current. Each column is
 * remembered, so that a change of the open functions refills those whose list still exists. A
 * tapped button opens its row's function, except for one row that enhances the worn equipment on
 * the spot. A new column takes over the scroll position of the one before it.
 */
#include "screens/kit/side_buttons.h"

#include <map>

#include "base/globals.h"
#include "base/levels.h"
#include "base/screen.h"
#include "engine/picture.h"
#include "engine/skin.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

constexpr int wholeBody = 1;  // the row that opens no page, but enhances everything that the hero wears

// Checks the level first and then the equipment, and reports just the first obstacle. Below the
// global level, one tap raises to the top; from that level on, a tap raises by one.
void enhanceBody(const TableRow& row) {
  const int level = PlayerPool.getHero()->dwLevel, needed = FunctionOpen.GetFunctionOpenLevel(FunctionId(int(row["功能ID"])));
  if (level < needed) return PushMsg(row["说明"] + ReincarnationInfo.getShowLv(needed).text + "级开启");
  if (EquipInfo.getWearedEquipNoTreasure().empty()) return PushMsg("请穿戴一件装备方可进行全身强化。");
  intensifyBody(level < globalValue(Global::stepwiseEnhancementLevel) ? Raise::toTheTop : Raise::oneLevel);
}

class SideButton : public Row<TableRow> {
 public:
  SideButton() : Row("角色面板2") {
    onTap("feature", [this] {
      if (!PlayerPool.getHero()) return;
      if (entry().key() == wholeBody) enhanceBody(entry());
      else FunctionOpen.OpenPanelByFunctionId(FunctionId(int(entry()["功能ID"])));
    });
  }
  void draw(const TableRow& row) override {
    const std::string path = "res/UIEditor/Ostrel/property/" + row["入口图片"] + ".jpg";
    picture("feature", path);
    widget("feature")->tag = row.key() == wholeBody ? 50919 : -1;                    // the number that guides use for it
    write("name", findPicture(path) || standInFor(path) ? "" : row["说明"].text());  // for an operator's new rows
  }
};

struct Column {
  Ref<List> list;
  bool lockWhenFew;
};
std::vector<Column> columns;  // of all open pages

void fill(const Column& column) {
  // Rows with the same place keep the order of the table, since a multimap puts equal keys behind
  // each other.
  std::multimap<int, TableRow> inOrder;
  for (const TableRow row : mydb_juesemianbanrukou_tbl)
    if (row["是否始终显示"] == 1 || FunctionOpen.GetbOpenByFunctionId(FunctionId(int(row["功能ID"]))))
      inOrder.emplace(row["排序"], row);
  std::vector<TableRow> rows;
  for (const auto& [place, row] : inOrder) rows.push_back(row);
  constexpr std::size_t few = 5;
  // Five rows lock the column and a sixth frees it, decided anew on each refill.
  if (column.lockWhenFew) column.list->setTouchable(rows.size() > few);
  ListView(column.list).renew<SideButton>(std::move(rows), {.gap = 8});
}

const Listening opened = functionsChanged.listen([] {
  for (const Column& column : columns)
    if (column.list) fill(column);
});

}  // namespace

void g_fillRoleAttrBtnList_RoleAttr(ListView list, bool lockWhenFew) {
  std::erase_if(columns, [](const Column& column) { return !column.list; });
  // Read before the new column is added, which would otherwise be the last one itself. A list 50
  // higher than the last one gets an offset larger by 50.
  const Ref<List> last = columns.empty() ? Ref<List>() : columns.back().list;
  fill(columns.emplace_back(Ref<List>(list.operator->()), lockWhenFew));
  // Keeps the scroll position of the page from which the player has come.
  if (last) list->setOffset(last->offset() + list->size().height - last->size().height);
}
