/*
 * Stores what the server tells of the wheel and its log, and passes the result of a turn on as an
 * event. State and log come in separate messages, so `known` says nothing about the log.
 */
#include "state/spend_wheel.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/festivals.pb.h"

namespace {

const OnRecord<festivals::SpendWheel> wheelTold{[](const festivals::SpendWheel& told) {
  spendWheel->known = true;
  spendWheel->nCostYB = told.ncostyb();
  spendWheel->nTimes = told.ntimes();
  spendWheelChanged();
}};
const On<festivals::SpendWheelLog> logTold{[](const festivals::SpendWheelLog& told) {
  spendWheel->log.clear();
  for (const auto& win : told.wins()) spendWheel->log.push_back({win.item(), win.time(), asc2utf(win.name())});
  spendWheelChanged();
}};
// Any error code turns the item into 0, whatever item the message names.
const On<festivals::SpendWheelTurned> turned{
    [](const festivals::SpendWheelTurned& told) { spendWheelTurned(told.errorcode() ? 0 : told.item()); }};

}  // namespace

void send_msg_20_116() { send(festivals::QuerySpendWheel()); }
Sent send_msg_20_118() { return send(festivals::TurnSpendWheel()); }
