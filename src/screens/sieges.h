// Sieges and wars between guilds and servers.
#pragma once
#include "base/per_login.h"
#include "base/screen_stack.h"
#include "world/map.h"

inline PerLogin<bool> IN_NIGHTSIEGE;  // whether the hero is in a cross-server siege, which locks most screens

// Returns whether such a siege locks the caller's screen, and in that case tells the player. Some screens are free in the camps.
enum class InCamp { locked, free };
inline bool siegeForbids(InCamp inCamp = InCamp::locked) {
  if (!*IN_NIGHTSIEGE || (inCamp == InCamp::free && Map_GetNowMapData().nSpecialMark == MapMark::camp)) return false;
  PushMsg("跨服战中无法进行该操作");
  return true;
}

void openRoyalCity();  // asks the server who rules the city, and then shows that and the entrance to the siege
