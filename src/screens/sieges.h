// Sieges and wars between guilds and servers.
#pragma once
#include "base/map.h"
#include "base/per_login.h"
#include "base/screen_stack.h"

inline PerLogin<bool> IN_NIGHTSIEGE;  // the hero is in a siege of several servers, which locks most screens

// True where it locks this one, too; the player is then told so. A few are free in the camps.
enum class InCamp { locked, free };
inline bool siegeForbids(InCamp inCamp = InCamp::locked) {
  if (!*IN_NIGHTSIEGE || (inCamp == InCamp::free && Map_GetNowMapData().nSpecialMark == MapMark::camp)) return false;
  PushMsg("跨服战中无法进行该操作");
  return true;
}

void openRoyalCity();  // who rules it, and the way into the siege
