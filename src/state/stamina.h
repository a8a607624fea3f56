// Stamina that the hero buys for his challenges.
#pragma once

std::int64_t staminaPrice(int purchase);  // in ingots; the first of the day is 1
int staminaAtOnce();
void send_msg_2_102();  // buys it
