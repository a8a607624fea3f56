// The hero goes on hunting after the player has left.
#pragma once
#include "base/event.h"

void send_Msg_2_68();             // begins, or calls it off
inline Event<bool> hangUpTold;  // it has begun, or ended
