// The panels beside the world on the map of a boss. map_panels.cpp says which of them are shown for which boss.
#pragma once
#include "base/page.h"

struct BossMap;

struct BossPanel {
  SlotBase& slot;
  NodeRef (*open)(const BossMap&);
};
extern const BossPanel bossInside;   // describes the boss, with the time until it returns or until the hero has to leave
extern const BossPanel bossDamage;   // the ranking of damage, and the hero's team
extern const BossPanel floorDamage;  // the ranking of damage on a floor, with its other bosses and the way out
extern const BossPanel bossWayOut;
