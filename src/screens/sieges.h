// Sieges and wars between guilds and servers.
#pragma once
#include "base/per_login.h"

inline PerLogin<bool> IN_NIGHTSIEGE;  // the hero is in a siege of several servers, which locks most screens
