// What the members of the hero's guild share. A portion of a stack is an item record with a smaller count.
#pragma once
#include "base/per_login.h"
#include "state/items.h"

inline constexpr int GUILD_REPOSITORY_MAX_CAPACITY = 100;
inline PerLogin<Items> guildWarehouse;  // as of the last answer
inline Event<> guildWarehouseChanged;

int contributionFor(int baseId);  // gained for one that is given
int contributionOf(int baseId);   // spent for one that is taken

Items getBagGuildContributeList();  // what can be given
void Send_6_57_Msg();               // asks for what there is
void Send_6_55_Msg(const Items&);   // gives
void Send_6_60_Msg(const Items&);   // takes
