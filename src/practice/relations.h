// How others stand to the hero.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/path.h"
#include "proto/logic.pb.h"

class Player;
struct Person;

bool isTeammate(const Player&, std::string_view name);
bool isFriend(const Player&, const Person&);

int guildIdOf(std::string_view name);  // 0: there is none of that name
bool isAtWarWith(const Player&, int guild);
// The present guild of a person, whom the hero's own may have taken in or expelled. Without a guild: 0 and no name.
int guildIdOf(const Player&, const Person&);
std::string guildNameOf(const Player&, const Person&);

// So many people of about the hero's level. Left out: his team, guild and friends, and the given exceptions.
std::vector<const Person*> strangers(const Player&, std::size_t count, const std::vector<const Person*>& except = {});

// What the client is told when a person comes into view, unhurt.
logic::RoleAppears inView(const Player&, const Person&, int role, MapCell);
