/*
 * Copies the server's counts of daily rights and feature uses into VIP_RightTimes and
 * FunctionOpen, and announces the change after both are filled. It also looks up prices that
 * depend on how many purchases were made.
 */
#include "state/daily_times.h"

#include "base/messages.h"
#include "base/tables.h"
#include "proto/logic.pb.h"
#include "state/amounts.h"
#include "state/function_gate.h"

namespace {

const OnRecord<logic::DailyTimes> told{[](const logic::DailyTimes& told) {
  for (const logic::DailyTimes::Times& right : told.rights())
    (*VIP_RightTimes)[static_cast<VIP_RIGHT>(right.id())] = {countOf(right.done()),
                                                             right.limit() < 0 ? -1 : countOf(right.limit())};
  for (const logic::DailyTimes::Times& function : told.functions())
    FunctionOpen.setUses(FunctionId(function.id()), {function.done(), function.limit()});
  dailyTimesChanged();
}};

}  // namespace

std::int64_t purchasePrice(int purchase, std::string_view column) {
  std::int64_t price = 0;
  // The last suitable row wins, so rows must be in ascending order of key. With prices in rows 1,
  // 2 and 5, purchase 4 costs the price of row 2. Without a suitable row the price is 0.
  for (const TableRow row : mydb_buynumcost_tbl)
    if (row.key() <= purchase && row[column]) price = row[column];
  return price;
}
