// Founding a guild, and applying to guilds, for a hero who is in none.
#pragma once
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"

inline PerLogin<std::vector<int>> guildsAsked;  // guilds that haven't answered the hero's application yet
inline Event<> guildsAskedChanged;

int priceOfGuild();  // the price of founding a guild, in gold
Sent foundGuild(const std::string& name);
void applyToGuild(int id, bool withdrawn = false);

enum class MembershipDecision { takenIn = 1, turnedDown, expelled, dissolved };
inline Event<MembershipDecision, const std::string&> membershipDecided;  // other players have decided; with the guild's name
