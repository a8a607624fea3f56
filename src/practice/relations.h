// How others stand to the hero.
#pragma once
#include <string_view>

class Player;

bool isTeammate(const Player&, std::string_view name);

int guildIdOf(std::string_view name);  // 0: there is none of that name
bool isAtWarWith(const Player&, int guild);
