// The smelting furnace: it turns items into smelting essence, and has to cool down afterwards.
#pragma once
#include "state/growing.h"
#include "state/items.h"

extern const Growing furnace;  // its level
constexpr int cooledAt = 1;    // where Grown tells when it will have cooled down, in the server's seconds

int secondsPerEssence(int level);
int longestCooldown(int level);  // above it nothing more can be melted

Items getCanMeltingItems();
int essenceOf(int baseId);  // of one such item; 0: it can't be melted
int mostAtOnce(int baseId);

void send_msg_20_148(std::int64_t item, int count);  // melts them
void send_msg_20_151();                              // the furnace's next level
