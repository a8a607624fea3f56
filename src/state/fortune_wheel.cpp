/*
 * Mirrors the server's state of the fortune wheel in fortuneWheel, raises events when it changes,
 * and sends the player's requests to buy, turn and refresh.
 */
#include "state/fortune_wheel.h"

#include "base/messages.h"
#include "state/activities.h"
#include "state/win_messages.h"

namespace {

const OnRecord<wheels::FortuneWheel> wheelTold{[](const wheels::FortuneWheel& told) {
  // The fields are set one by one so that the log, which comes in a message of its own, stays
  // untouched.
  fortuneWheel->buytime = told.buytime();
  fortuneWheel->rolltime = told.rolltime();
  fortuneWheel->itemindex = told.itemindex();
  activitiesChanged();
  fortuneWheelChanged();
}};
const On<wheels::FortuneWheelLog> wheelLogTold{[](const wheels::FortuneWheelLog& log) {
  fortuneWheel->log = readWinLog(log);
  fortuneWheelChanged();
}};
const On<wheels::FortuneWheelTurned> wheelTurned{
    [](const wheels::FortuneWheelTurned& told) { fortuneWheelTurned(told.nitemindex()); }};

}  // namespace

Sent send_msg_28_113(WheelOperation operation) {
  wheels::TurnFortuneWheel request;
  request.set_operation(static_cast<int>(operation));
  // A purchase names the pack on offer as last told.
  if (operation == WheelOperation::buy) request.set_itemindex(fortuneWheel->itemindex);
  return send(request);
}
