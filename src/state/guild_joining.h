// How a hero without a guild comes into one: he founds it, or asks others to take him in.
#pragma once
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"

inline PerLogin<std::vector<int>> guildsAsked;  // that haven't answered yet
inline Event<> guildsAskedChanged;

int priceOfGuild();  // in gold
Sent foundGuild(const std::string& name);
void applyToGuild(int id, bool withdrawn = false);

enum class MembershipDecision { takenIn = 1, turnedDown, expelled, dissolved };
inline Event<MembershipDecision, const std::string&> membershipDecided;  // by others; the guild's name
