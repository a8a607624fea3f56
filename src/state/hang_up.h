// The hero goes on hunting after the player has left.
#pragma once
#include "base/event.h"
#include "base/request_end.h"

Sent send_Msg_2_68();           // begins, or calls it off
inline Event<bool> hangUpTold;  // it has begun, or ended
double hangUpFactor(int vip, int job, double attack);  // how much more experience he gains than the table says
