// What the hero may still trade for. Recharges and the income from his stall add to it.
#pragma once
#include <cstdint>

class Player;

void gainTradeQuota(Player&, std::int64_t ingots);
