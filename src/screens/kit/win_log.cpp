/*
 * Joins the wins into coloured lines of text and writes them to a list, with a placeholder if
 * there are none.
 */
#include "screens/kit/win_log.h"

#include "base/screen.h"
#include "screens/kit/dates.h"
#include "state/items.h"

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green};

void showLog(ListView list, std::string_view lines) {
  // If the same node is still the first row after writing, the list keeps its scroll position.
  const NodeRef before = list->at(0);
  list.write(lines.empty() ? "暂无记录" : lines);
  if (list->at(0) != before) list->toEnd();
}

void showWins(ListView list, const std::vector<Win>& wins, std::string_view how, const char* datePattern) {
  std::string text;
  for (const Win& win : wins) {
    const bool known = mydb_item_base_tbl.has(win.item);
    text += green(dateText(win.time, datePattern)) + white(plainText(win.name).append(how)) +
            markup(20, itemColour(win.item), known ? itemName(win.item) : "未知") + white("*" + std::to_string(win.count) + "\n");
  }
  showLog(list, text);
}
