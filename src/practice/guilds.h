// How other guilds stand to the hero's.
#pragma once
#include <string_view>

class Player;

int guildIdOf(std::string_view name);  // 0: there is none of that name
bool isAtWarWith(const Player&, int guild);
void countWarKill(Player&, int guild);
