// The hero's guild: its members, its warehouse, and its diplomacy.
#pragma once
#include "engine/ref.h"

struct ItemRecord;

NodeRef UI_guildHallPanel();    // a hero without a guild gets the next panel instead
NodeRef UI_guildCreatePanel();  // lists guilds to join, and founds a new one
NodeRef UI_GuildDonation();

NodeRef UI_guildAppPanel();  // lists the applications to the guild

enum DiplomacyPage { allGuilds = 1, hostileGuilds, presentWar };
NodeRef UI_ClanDiplomacy(int page = allGuilds);

NodeRef UI_GuildRepository();
// Asks how many of a stack the hero puts into the guild's warehouse, or takes out of it.
NodeRef UI_GuildRepositorySetNum(const ItemRecord&, bool giving);
