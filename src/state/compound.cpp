/*
 * Sends the two requests for combining items, one for a single stack, the other for a kind and a
 * count.
 */
#include "state/compound.h"

#include "base/messages.h"
#include "proto/shop.pb.h"

void SendMsg_4_22(std::int64_t stack, int target) {
  shop::Synthesise request;
  request.set_i64itemid(stack);
  request.set_target(target);
  send(request);
}
void SendMsg_4_24(int baseId, int count) {
  shop::SynthesiseMany request;
  request.set_dwbaseid(baseId);
  request.set_count(count);
  send(request);
}
