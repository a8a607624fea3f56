// The details of another player, which the player has asked to see.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "state/growing.h"
#include "state/items.h"
#include "world/roles.h"

struct Observed {
  HeroRecord hero;
  Items worn;
  Levels patterns;                        // steps of the battle patterns
  std::map<FunctionId, Levels> features;  // the levels of open features
};
inline PerLogin<Observed> OtherInfo;
inline Event<> playerObserved;  // the details have arrived, and their panel opens
inline Event<> observedFeaturesTold;

void SendMsg_2_75(std::int64_t onlyId);  // asks for a player's details

void viewItem(std::int64_t id, std::int64_t owner);
inline Event<ItemRecord> itemViewed;
