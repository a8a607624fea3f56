/*
 * Replaces the temple's record with each message before raising the event, and sends exchanges.
 */
#include "state/jialan.h"

#include "base/messages.h"
#include "proto/dragon_ridge.pb.h"
#include "state/amounts.h"

namespace {

// toldAt is left out, so its default stamps the moment of arrival.
const On<ridge::Jialan> told{[](const ridge::Jialan& told) {
  *jialan = {told.inside(), countOf(told.tokennum()), told.bossborntime(), told.lefttime(), told.leftboss()};
  jialanChanged();
}};

}  // namespace

void send_msg_31_41(TokenExchange exchange) {
  ridge::ExchangeJialanTokens request;
  request.set_type(static_cast<int>(exchange));
  send(request);
}
