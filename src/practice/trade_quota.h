// The trade quota limits what the player can pay for insurance. Recharges and the income from the hero's stall add to it.
#pragma once
#include <cstdint>

class Player;

void gainTradeQuota(Player&, std::int64_t ingots);
