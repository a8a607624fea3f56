/*
 * Keeps the state of the treasure board and sends the hero's moves on it. The server tells the won
 * cells and the claimed boxes as bit masks, which become sets of table rows. Exploring is answered
 * separately with the cells just won, which are added at once, while the points change only with
 * the full state.
 */
#include "state/hierarch_treasure.h"

#include "base/messages.h"
#include "base/text.h"
#include "state/activities.h"
#include "state/amounts.h"
#include "state/win_messages.h"

namespace {

// Row numbers begin at 1, so a mask covers rows 1 to 32 and element 0 of the bits is skipped.
std::set<int> read(std::uint32_t mask) {
  const std::array<int, 33> bits = g_GetBin(mask);
  std::set<int> rows;
  for (int row = 1; row <= 32; ++row)
    if (bits[row]) rows.insert(row);
  return rows;
}

const OnRecord<wheels::Treasure> treasureTold{[](const wheels::Treasure& told) {
  hierarchTreasure->nJF = countOf(told.njf());
  hierarchTreasure->nTimes = countOf(told.ntimes());
  hierarchTreasure->cells = read(told.ncelllog());
  hierarchTreasure->boxes = read(told.nboxlog());
  activitiesChanged();
  hierarchTreasureChanged();
}};
const On<wheels::TreasureLog> treasureLogTold{[](const wheels::TreasureLog& log) {
  hierarchTreasure->log = readWinLog(log);
  hierarchTreasureChanged();
}};
const On<wheels::TreasureExplored> explored{[](const wheels::TreasureExplored& told) {
  // Only 1 means success; after any other result the board stays as it is and no event is raised.
  if (told.err() != 1) return;
  hierarchTreasure->cells.insert(told.tindex().begin(), told.tindex().end());  // the new state may come later
  treasureExplored({told.tindex().begin(), told.tindex().end()});
}};

}  // namespace

// Rows of this table without an item aren't boxes and must be skipped, or their points alone would
// make them seem claimable.
bool HierarchTreasure::boxWaits() const {
  for (const TableRow count : mydb_jiaozhubaoxiang_tbl)
    if (isBox(count) && canClaim(count)) return true;
  return false;
}

void send_msg_2_183() { send(wheels::QueryTreasure()); }
Sent send_msg_2_184(bool batch) {
  wheels::ExploreTreasure request;
  request.set_batch(batch);
  return send(request);
}
void send_msg_2_185(int box) {
  wheels::ClaimTreasureBox request;
  request.set_row(box);
  send(request);
}
void send_msg_2_186() { send(wheels::ResetTreasure()); }
