// What accompanies the hero on a boss's map. map_panels.cpp says which panels belong to which boss.
#pragma once
#include "base/page.h"

struct BossMap;

struct BossPanel {
  SlotBase& slot;
  NodeRef (*open)(const BossMap&);
};
extern const BossPanel bossInside;   // who it is, and when it comes again or how long he may stay
extern const BossPanel bossDamage;   // who hurts it most, and his team
extern const BossPanel floorDamage;  // the same on a floor, with its other bosses and the way out
extern const BossPanel bossWayOut;
