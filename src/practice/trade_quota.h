// What the hero may still trade for. Income from his stall adds to it.
#pragma once
#include <cstdint>

class Player;

void gainTradeQuota(Player&, std::int64_t ingots);
