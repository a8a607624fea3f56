/*
 * Replaces the whole prayer record with each report, and reckons the time online between reports
 * from the run time. The requests leave the record as it is.
 */
#include "state/prayers.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/festivals.pb.h"

namespace {

const On<festivals::Prayer> told{[](const festivals::Prayer& told) {
  constexpr int full = 10000;
  *newYearPrayer = {.known = true,
                    .onlineTime = std::clamp(told.onlinetime(), 0, NewYearPrayRecord::enough),
                    .toldAt = runTime(),
                    .nPrayTimes = told.npraytimes(),
                    .nDiscount = told.ndiscount() > 0 ? told.ndiscount() : full,
                    .nBuyTimes = told.nbuytimes(),
                    .nSelectCell = told.nselectcell()};
  // A report with fewer than three packs leaves the remaining cells at 0, as the record has just
  // been built anew.
  for (int i = 0; i < std::min(3, told.packs_size()); ++i) newYearPrayer->packs[i] = told.packs(i);
  prayerChanged();
}};

}  // namespace

int NewYearPrayRecord::secondsOnline() const {
  // With 5390 seconds told and 30 passed since, the result is 5400, not 5420.
  return known ? std::min(enough, onlineTime + static_cast<int>(runTime() - toldAt)) : 0;
}

Sent Send_Msg_2_193() { return send(festivals::Pray()); }
void Send_Msg_2_194() { send(festivals::AddPrayerTime()); }
void Send_Msg_2_195(int cell) {
  festivals::BuyPrayerPack request;
  request.set_cell(cell);
  // Cell 1 is packs[0]. Pack and discount are sent as the last report gave them.
  request.set_pack(newYearPrayer->packs[cell - 1]);
  request.set_ndiscount(newYearPrayer->nDiscount);
  send(request);
}
Sent Send_Msg_2_196() { return send(festivals::RefreshPrayerPacks()); }
void Send_Msg_2_197() { send(festivals::QueryPrayer()); }
