/*
 * Asks the server to roll a position's attributes or to keep the roll, and stores its answers. A
 * request changes nothing here; `washed` changes when the server's message arrives.
 */
#include "state/washing.h"

#include "base/globals.h"
#include "base/messages.h"
#include "base/screen_stack.h"
#include "proto/equipment.pb.h"
#include "state/amounts.h"
#include "state/growing.h"

namespace {

Attributes read(const google::protobuf::Map<int, std::int64_t>& told) {
  Attributes attributes;
  for (const auto& [type, value] : told) attributes[type] = countOf(value);
  return attributes;
}

const On<equipment::Washed> told{[](const equipment::Washed& told) {
  for (const equipment::Washed::Position& position : told.positions()) {
    auto& [now, rolled] = (*washed)[position.position()];
    // An empty map leaves the current attributes as they were, whereas `rolled` is replaced even
    // by an empty one, which clears an earlier roll.
    if (!position.now().empty()) now = read(position.now());
    rolled = read(position.rolled());
  }
  PushMsg(told.errorcode());
  washingTold();
}};

void ask(int position, bool keep) {
  equipment::Wash request;
  request.set_position(position);
  request.set_keep(keep);
  send(request);
}

}  // namespace

std::vector<Cost> washingCosts() { return costsOf(globalText(Global::washingCosts)); }
void wash(int position) { ask(position, false); }
void keepWashed(int position) { ask(position, true); }
