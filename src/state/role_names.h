// Limits for the names of characters and guilds. The game server may refuse more names.
#pragma once

inline constexpr int longestName = 10;  // by displayWidth(): a Chinese letter counts twice
