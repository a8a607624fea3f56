// The player pays for the lives that he has taken.
#pragma once

void send_msg_20_134(int count);  // clears so many units of his PK value, for ingots
