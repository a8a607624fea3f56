// Another player at whom the hero looks closely.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/roles.h"
#include "state/growing.h"
#include "state/items.h"

struct Observed {
  HeroRecord hero;
  Items worn;
  Levels patterns;  // steps of his battle patterns
  std::map<int, Levels> features;  // that he has opened, by function id
};
inline PerLogin<Observed> OtherInfo;
inline Event<> playerObserved;  // he has been told of; the panel opens
inline Event<> observedFeaturesTold;

void SendMsg_2_75(std::int64_t onlyId);  // looks closely at him

void viewItem(std::int64_t id, std::int64_t owner);
inline Event<ItemRecord> itemViewed;
