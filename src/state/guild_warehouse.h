// The warehouse that the members of the hero's guild share. To give or take a part of a stack, pass its record with a smaller
// count.
#pragma once
#include "base/per_login.h"
#include "state/items.h"

inline constexpr int GUILD_REPOSITORY_MAX_CAPACITY = 100;
inline PerLogin<Items> guildWarehouse;  // as the server told it last
inline Event<> guildWarehouseChanged;

int contributionFor(int baseId);  // the contribution gained by giving one piece
int contributionOf(int baseId);   // the contribution that taking one piece costs

Items getBagGuildContributeList();  // the items in the bag that can be given
void Send_6_57_Msg();               // asks for the content
void Send_6_55_Msg(const Items&);   // gives items
void Send_6_60_Msg(const Items&);   // takes items
