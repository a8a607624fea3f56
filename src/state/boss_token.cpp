/*
 * Sends the requests to call a boss with a token or to move to a cell, and passes the drawn boss
 * on to listeners.
 */
#include "state/boss_token.h"

#include "base/messages.h"
#include "proto/logic.pb.h"
#include "proto/shop.pb.h"

namespace {
const On<logic::BossDrawn> drawn{[](const logic::BossDrawn& told) { bossDrawn(told.boss()); }};
}  // namespace

Sent callBoss(std::int64_t token, bool now) {
  logic::stQueryCallBoss query;
  query.set_i64itemid(token);
  query.set_bentercall(now);
  return send(query);
}

void SendMsg_4_35(int mapId, int x, int y) {
  shop::MoveTo move;
  move.set_mapid(mapId);
  move.set_x(x);
  move.set_y(y);
  send(move);
}
