/*
 * Keeps the tickets and the log of the draw, and passes on its result. drawn only announces the
 * prize; the tickets change with their own message.
 */
#include "state/dragon_tiger.h"

#include "base/messages.h"
#include "state/activities.h"
#include "state/win_messages.h"

namespace {

// The fields are set one by one because the log comes in another message and would be lost if the
// whole record were replaced.
const OnRecord<wheels::DragonTigerTickets> ticketsTold{[](const wheels::DragonTigerTickets& told) {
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
  dragonTiger->log = readWinLog(log);
  dragonTigerChanged();
}};
const On<wheels::DragonTigerDrawn> drawn{[](const wheels::DragonTigerDrawn& told) { dragonTigerDrawn(told.prize()); }};

}  // namespace

void send_msg_2_190() { send(wheels::QueryDragonTiger()); }
Sent send_msg_2_191() { return send(wheels::DrawDragonTiger()); }
