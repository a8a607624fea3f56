// Tells the player when a request was refused, or got lost with the connection.
#include "base/messages.h"
#include "base/requests.h"
#include "base/screen_stack.h"
#include "proto/equipment.pb.h"
#include "state/per_sign_in.h"
#include "world/world.h"

namespace {

const On<equipment::Refused> refused{[](const equipment::Refused& told) {
  PushMsg(told.message());
  refuseRequest();
}};

// Lost requests are only reported once the hero is back on a map, where the player can check what has become of them.
PerSignIn<bool> isLeftWithout;
const Listening lost = lostWithLine.listen([] { *isLeftWithout = true; });
const Listening leaves = serverChanges.listen([] { endRequests(true); });  // their answers won't reach the hero on another server
const Listening isBack = mapEntered.listen([] {
  if (std::exchange(*isLeftWithout, false)) tellSilence();
});

}  // namespace
