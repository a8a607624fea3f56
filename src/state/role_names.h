// What a character or a guild may be called. The game server has the last word.
#pragma once

inline constexpr int longestName = 10;  // by displayWidth(): a Chinese letter counts twice
