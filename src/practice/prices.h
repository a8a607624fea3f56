// What an activity's screen says that its draws cost: the first entry of the first activity with such a page.
#pragma once
#include "state/activities.h"
#include "state/activity_types.h"

inline TableRow pricesOf(int pageType) {
  for (const TableRow activity : mydb_huodongzhu_tbl) {
    const std::vector<TableRow>& entries = entriesOf(activity.key());
    if (pageTypeOf(activity.key()) == pageType && !entries.empty()) return entries[0];
  }
  return {};
}
