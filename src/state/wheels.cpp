/*
 * Receives the state, logs and results of four draws and sends the player's requests for them.
 * Messages with state or logs are stored before the draw's own event is raised; those with state
 * raise activitiesChanged just before it. The result of a draw isn't stored but goes straight to
 * the listeners of an event. Requests change no counter here, so the numbers move only when the
 * server tells them.
 */
#include "state/wheels.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/wheels.pb.h"
#include "state/activities.h"

namespace {

std::vector<Win> read(const auto& told, bool own) {
  std::vector<Win> wins;
  // Entries without a time are left out. The player's own wins are labelled "您" (you) in place of
  // a name.
  for (const wheels::Win& win : told)
    if (win.time()) wins.push_back({win.time(), win.itemid(), win.count(), own ? "您" : asc2utf(win.name())});
  return wins;
}
WinLog read(const auto& log) { return {read(log.my(), true), read(log.all(), false)}; }

std::set<int> read(std::uint32_t mask) {
  // Rows count from 1, so the array has 33 elements and element 0 isn't read.
  const std::array<int, 33> bits = g_GetBin(mask);
  std::set<int> rows;
  for (int row = 1; row <= 32; ++row)
    if (bits[row]) rows.insert(row);
  return rows;
}

const On<wheels::FortuneWheel> wheelTold{[](const wheels::FortuneWheel& told) {
  // The fields are set one by one because the log arrives in a message of its own and has to
  // survive this one.
  fortuneWheel->buytime = told.buytime();
  fortuneWheel->rolltime = told.rolltime();
  fortuneWheel->itemindex = told.itemindex();
  activitiesChanged();
  fortuneWheelChanged();
}};
const On<wheels::FortuneWheelLog> wheelLogTold{[](const wheels::FortuneWheelLog& log) {
  fortuneWheel->log = read(log);
  fortuneWheelChanged();
}};
const On<wheels::FortuneWheelTurned> wheelTurned{
    [](const wheels::FortuneWheelTurned& told) { fortuneWheelTurned(told.nitemindex()); }};

const On<wheels::Treasure> treasureTold{[](const wheels::Treasure& told) {
  hierarchTreasure->nJF = told.njf();
  hierarchTreasure->nTimes = told.ntimes();
  hierarchTreasure->cells = read(told.ncelllog());
  hierarchTreasure->boxes = read(told.nboxlog());
  activitiesChanged();
  hierarchTreasureChanged();
}};
const On<wheels::TreasureLog> treasureLogTold{[](const wheels::TreasureLog& log) {
  hierarchTreasure->log = read(log);
  hierarchTreasureChanged();
}};
const On<wheels::TreasureExplored> explored{[](const wheels::TreasureExplored& told) {
  // Only 1 means success. With another code, rows in the message are dropped and the listeners get
  // an empty list.
  treasureExplored(told.err() == 1 ? std::vector<int>(told.tindex().begin(), told.tindex().end())
                                   : std::vector<int>());
}};

const On<wheels::DragonTigerTickets> ticketsTold{[](const wheels::DragonTigerTickets& told) {
  dragonTiger->nDragonTicket = told.ndragonticket();
  dragonTiger->nTigerTicket = told.ntigerticket();
  dragonTiger->nDTDayGet = told.ndtdayget();
  dragonTiger->nTTDayGet = told.nttdayget();
  dragonTiger->nDayYB = told.ndayyb();
  dragonTiger->nItemType = told.nitemtype();
  activitiesChanged();
  dragonTigerChanged();
}};
const On<wheels::DragonTigerLog> dragonTigerLogTold{[](const wheels::DragonTigerLog& log) {
  dragonTiger->log = read(log);
  dragonTigerChanged();
}};
const On<wheels::DragonTigerDrawn> drawn{
    [](const wheels::DragonTigerDrawn& told) { dragonTigerDrawn(told.prize()); }};

// This record holds no log and is replaced as a whole, so awards that the message no longer lists
// disappear.
const On<wheels::Appraisal> appraisalTold{[](const wheels::Appraisal& told) {
  *g_HuntDragon_Info = {told.nplaytime(),
                        told.nluck(),
                        told.ntotaltime(),
                        {told.accumaward().begin(), told.accumaward().end()}};
  activitiesChanged();
  huntDragonChanged();
}};
const On<wheels::Appraised> prizesTold{[](const wheels::Appraised& told) {
  std::vector<AppraisedPrize> prizes;
  for (const auto& prize : told.prizes()) prizes.push_back({prize.itemid(), prize.count(), prize.lucky()});
  appraised(prizes);
}};

}  // namespace

bool HierarchTreasure::boxWaits() const {
  // The table also has rows that are no boxes, hence the first test. With 50 points, an unclaimed
  // box that needs 30 waits, and one that needs 60 doesn't.
  for (const TableRow count : mydb_jiaozhubaoxiang_tbl)
    if (isBox(count) && canClaim(count)) return true;
  return false;
}

void send_msg_28_113(WheelOperation operation) {
  wheels::TurnFortuneWheel request;
  // One message serves buying, turning and refreshing as 1, 2 and 3, so the order of the enum is
  // part of the protocol.
  request.set_operation(static_cast<int>(operation));
  send(request);
}

void send_msg_2_183() { send(wheels::QueryTreasure()); }
void send_msg_2_184(bool batch) {
  wheels::ExploreTreasure request;
  request.set_batch(batch);
  send(request);
}
void send_msg_2_185(int box) {
  wheels::ClaimTreasureBox request;
  request.set_row(box);
  send(request);
}
void send_msg_2_186() { send(wheels::ResetTreasure()); }

void send_msg_2_190() { send(wheels::QueryDragonTiger()); }
void send_msg_2_191() { send(wheels::DrawDragonTiger()); }

void send_msg_2_203() { send(wheels::QueryAppraisal()); }
void send_msg_2_204(Appraisal kind) {
  wheels::Appraise request;
  // The enum's number is sent, not a count: ten appraisals go out as 2.
  request.set_kind(static_cast<int>(kind));
  send(request);
}
