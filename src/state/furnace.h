// The smelting furnace, which turns items into smelting essence and has to cool down afterwards.
#pragma once
#include "state/growing.h"
#include "state/items.h"

extern const Growing furnace;  // place 0: its level
constexpr int cooledAt = 1;    // the place with the server time at which it will have cooled down

int secondsPerEssence(int level);
int longestCooldown(int level);  // seconds; with a longer cool-down nothing more can be melted

Items getCanMeltingItems();
int essenceOf(int baseId);  // the essence that one such item gives; 0: it can't be melted
int mostAtOnce(int baseId);

void send_msg_20_148(std::int64_t item, int count);  // melts items
void send_msg_20_151();                              // raises the furnace's level
