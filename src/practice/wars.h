// The maps of sieges and wars between servers, and the players who fight there.
#pragma once
#include <string>
#include <vector>

#include "base/event.h"
#include "practice/player.h"
#include "state/known_maps.h"
#include "state/timed_events.h"

namespace maps {
inline constexpr int nightField = 1302, starMine = 1303;  // of the night siege and the mine war

constexpr bool isCastle(int map) { return map == castle || map == castleBetweenServers; }
constexpr bool isBattlefield(int map) { return map == nightField || map == starMine; }
}  // namespace maps

inline Event<> rivalFalls;  // one of the hero's foes on a battlefield, whoever has dealt the last blow

// A contest at fixed hours. `map`: -1 if it isn't fought on one of the maps above. `request`: how the client asks for a contest between
// servers, or 0. `early`: the seconds before its start in which players can gather there.
struct War {
  int event, map, request = 0, early = 0;
};
inline constexpr War allWars[] = {{kInvalidBeg, maps::castle},
                                  {OA_BSCITYSIEGE, maps::castleBetweenServers},
                                  {OA_NightWar, maps::nightField, BS_AT_NIGHTWAR, 600},
                                  {OA_MineFight, maps::starMine, BS_AT_MINEWAR, 600},
                                  {OA_JiaLanShenDian, -1, BS_AT_JIALAN},
                                  {OA_BSWOLONGVILLA, -1, BS_AT_WOLONGVILLA}};

bool rulesCity(const Player&);  // whether the hero's guild does
// The guilds whose masters claim the rewards of sieges, by tier.
std::vector<std::string> siegeWinners(const Player&);

inline constexpr const char* warriors[] = {"醉卧长安", "沐晚晴", "顾长风", "青丘月", "云中鹤影", "剑舞流年", "楚狂人", "苏幕遮"};
