// The maps of sieges and wars between servers, and the players who fight there.
#pragma once
#include <string>
#include <vector>

#include "base/event.h"
#include "base/known_maps.h"
#include "practice/kept.h"
#include "practice/player.h"

namespace maps {
inline constexpr int nightField = 1302, starMine = 1303;  // of the night siege and the mine war

constexpr bool isCastle(int map) { return map == castle || map == castleBetweenServers; }
constexpr bool isBattlefield(int map) { return map == nightField || map == starMine; }
}  // namespace maps

inline Event<> rivalFalls;  // one of the hero's foes on a battlefield, whoever has dealt the last blow

// The people who defend the castle against the hero's guild: nobody if he has none, or while it holds the castle. He meets a few of
// them at a time, and the fallen don't return.
struct Defenders {
  std::vector<const Person*> left;
};
inline std::vector<const Person*>& defendersOf(const Player& player) { return remembered<Defenders>(player.character.id).left; }

bool rulesCity(const Player&);  // whether the hero's guild does
// The guilds whose masters claim the rewards of sieges, by tier.
std::vector<std::string> siegeWinners(const Player&);

inline constexpr const char* warriors[] = {"醉卧长安", "沐晚晴", "顾长风", "青丘月", "云中鹤影", "剑舞流年", "楚狂人", "苏幕遮"};
