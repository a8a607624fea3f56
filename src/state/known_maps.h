// Maps that several files speak of, by their rows in the table mapinfo.
#pragma once

namespace maps {
inline constexpr int peachVillage = 1004;
inline constexpr int trainingField = 1005;
inline constexpr int mainCity = 1006;
inline constexpr int blackFerry = 1008;
inline constexpr int oldCity = 1009;
inline constexpr int castle = 1301;
inline constexpr int castleBetweenServers = 1304;
inline constexpr int gooseSlope = 2010;
inline constexpr int peak = 2160;
inline constexpr int oldTomb = 14001;
inline constexpr int mistIsland = 63001;
}  // namespace maps
