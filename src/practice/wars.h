// The maps of sieges and wars between servers, and the players who fight there.
#pragma once
#include "base/event.h"
#include "base/known_maps.h"

namespace maps {
inline constexpr int nightField = 1302, starMine = 1303;  // of the night siege and the mine war

constexpr bool isCastle(int map) { return map == castle || map == castleBetweenServers; }
constexpr bool isBattlefield(int map) { return map == nightField || map == starMine; }
}  // namespace maps

inline Event<> rivalFalls;  // one of the hero's foes on a battlefield, whoever has dealt the last blow

inline constexpr const char* warriors[] = {"醉卧长安", "沐晚晴", "顾长风", "青丘月", "云中鹤影", "剑舞流年", "楚狂人", "苏幕遮"};
