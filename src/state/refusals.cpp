// What the player reads when he doesn't get what he has asked for.
#include "base/messages.h"
#include "base/requests.h"
#include "base/screen_stack.h"
#include "base/world.h"
#include "proto/equipment.pb.h"
#include "state/per_sign_in.h"

namespace {

const On<equipment::Refused> refused{[](const equipment::Refused& told) {
  PushMsg(told.message());
  refuseRequest();
}};

// Once he is back, or on the other server, he can see what has come of it.
PerSignIn<bool> isLeftWithout;
const Listening lost = lostWithLine.listen([] { *isLeftWithout = true; });
const Listening leaves = serverChanges.listen([] { endRequests(true); });  // what they answer won't find him any more
const Listening isBack = mapEntered.listen([] {
  if (std::exchange(*isLeftWithout, false)) tellSilence();
});

}  // namespace
