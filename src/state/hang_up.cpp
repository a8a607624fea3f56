#include "state/hang_up.h"

#include "base/messages.h"
#include "proto/idle.pb.h"

namespace {
const On<idle::HangUpSet> told{[](const idle::HangUpSet& told) { hangUpTold(told.begun()); }};
}

void send_Msg_2_68() { send(idle::HangUp()); }
