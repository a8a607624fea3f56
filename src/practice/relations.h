// How other players are related to the hero: as teammates, friends, guildmates or enemies.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "proto/logic.pb.h"
#include "world/path.h"

class Player;
struct Person;

bool isTeammate(const Player&, std::string_view name);
bool isFriend(const Player&, const Person&);

int guildIdOf(std::string_view name);  // 0: there is none of that name
int guildAtWarWith(const Player&);     // 0: there is no war
bool isAtWarWith(const Player&, int guild);
// The present guild of a person, which changes when the hero's guild accepts or expels the person. None: 0 and an empty name.
int guildIdOf(const Player&, const Person&);
std::string guildNameOf(const Player&, const Person&);

// Returns `count` people of about the hero's level, without the hero's teammates, guildmates and friends, and without `except`.
std::vector<const Person*> strangers(const Player&, std::size_t count, const std::vector<const Person*>& except = {});

// Returns the message that makes a person appear on the map, unhurt.
logic::RoleAppears inView(const Player&, const Person&, int role, MapCell);

struct Bystander {
  int role = 0;  // 0: this player isn't on the hero's map
  MapCell at;
  int life = 0, mostLife = 0;
};
Bystander bystander(Player&, std::string_view name);
