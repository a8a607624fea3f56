// How the server refuses whatever was asked for: the player reads why, and the button that asked is free again.
#include "base/messages.h"
#include "base/requests.h"
#include "base/screen_stack.h"
#include "proto/equipment.pb.h"

namespace {

const On<equipment::Refused> refused{[](const equipment::Refused& told) {
  PushMsg(told.message());
  refuseRequest();
}};

}  // namespace
