// Maps that several files speak of, by their rows in the table mapinfo.
#pragma once

namespace maps {
inline constexpr int peachVillage = 1004, trainingField = 1005, mainCity = 1006, blackwindMountain = 1007, blackFerry = 1008,
                     oldCity = 1009, castle = 1301, castleBetweenServers = 1304, gooseSlope = 2010, peak = 2160, oldTomb = 14001,
                     mistIsland = 63001;
}  // namespace maps
