// Whom the player knows, and whom he doesn't want to hear.
#pragma once
#include <set>
#include <string>

#include "base/per_login.h"

struct Friends {
  std::set<std::string, std::less<>> BlackList;  // by name
};
inline PerLogin<Friends> FriendInfo;
