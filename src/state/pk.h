// The PK mode decides whom the hero can harm. The PK value rises when he kills others.
#pragma once
#include "base/event.h"

void send_msg_20_134(int count);  // lowers the PK value by this many units, for ingots

void changePkMode(int mode);  // the hero's pkMode follows once the server agrees
inline Event<int> pkModeConfirmed;
