// Stamina that the hero buys for his challenges.
#pragma once

std::int64_t staminaPrice(int purchase);  // in ingots, for the day's first purchase (1), the second and so on
int staminaAtOnce();
void send_msg_2_102();  // buys stamina
