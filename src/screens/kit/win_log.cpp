#include "screens/kit/win_log.h"

#include "base/screen.h"
#include "screens/kit/dates.h"
#include "state/items.h"

void showLog(ListView list, std::string_view lines) {
  const NodeRef before = list->at(0);
  list.write(lines.empty() ? "暂无记录" : lines);
  if (list->at(0) != before) list->toEnd();
}

void showWins(ListView list, const std::vector<Win>& wins, std::string_view how, const char* datePattern) {
  std::string text;
  for (const Win& win : wins) {
    const bool known = mydb_item_base_tbl.has(win.item);
    text += markup(20, COLOR_RICH::Green, dateText(win.time, datePattern)) +
            markup(20, COLOR_RICH::White, plainText(win.name).append(how)) +
            markup(20, itemColour(win.item), known ? itemName(win.item) : "未知") +
            markup(20, COLOR_RICH::White, "*" + std::to_string(win.count) + "\n");
  }
  showLog(list, text);
}
