// The hero's guild: its members, its warehouse, and how it stands to the others.
#pragma once
#include "engine/ref.h"

struct ItemRecord;

NodeRef UI_guildHallPanel();    // for who has none, the next one
NodeRef UI_guildCreatePanel();  // to join one, or found it
NodeRef UI_GuildDonation();

NodeRef UI_guildAppPanel();  // who wants to join

enum DiplomacyPage { allGuilds = 1, hostileGuilds, presentWar };
NodeRef UI_ClanDiplomacy(int page = allGuilds);

NodeRef UI_GuildRepository();
// How many of a stack the hero gives to the warehouse, or takes out of it.
NodeRef UI_GuildRepositorySetNum(const ItemRecord&, bool giving);
