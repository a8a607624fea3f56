// What an activity's screen says that its draws cost: the first entry of the first activity with such a page.
#pragma once
#include "state/activities.h"
#include "state/activity_types.h"

inline TableRow pricesOf(int pageType) {
  for (const TableRow activity : mydb_huodongzhu_tbl)
    if (pageTypeOf(activity.key()) == pageType && !entriesOf(activity.key()).empty()) return entriesOf(activity.key())[0];
  return {};
}
