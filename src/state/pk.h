// Whom the hero may harm, and what it costs him.
#pragma once
#include "base/event.h"

void send_msg_20_134(int count);  // clears so many units of his PK value, for ingots

void changePkMode(int mode);        // the hero's pkMode follows once the server agrees
inline Event<int> pkModeConfirmed;
