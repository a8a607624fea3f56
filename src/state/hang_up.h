// Offline hunting: the hero goes on hunting after the player has left the game.
#pragma once
#include "base/event.h"
#include "base/request_end.h"

Sent send_Msg_2_68();                                  // arranges it, or calls it off
inline Event<bool> hangUpTold;                         // whether it is arranged now
double hangUpFactor(int vip, int job, double attack);  // the factor on the experience in the table
