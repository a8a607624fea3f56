// The map of a boss while the hero is there: the damage ranking, the loot, and the way out.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "state/bosses.h"

struct BossMap {
  int kind = 0, boss = 0;
  int floor = 0;          // the floor of the illusion realm or the dark hall
  bool shamRoom = false;  // a room in which the boss appears for this hero alone
  double endsAt = 0;      // run time at which the hero is taken away; 0: no limit
};
inline PerLogin<std::optional<BossMap>> bossMap;
inline Event<> bossMapChanged;

struct BossDamage {
  struct Player {
    std::string szName;
    double Damage = 0;
  };
  Player myInfo;
  std::vector<Player> Infos;  // unsorted
  int bossId = 0;
};
inline Event<BossDamage> bossHurt;

inline Event<std::vector<int>> g_FakeBossPlayItemFly;  // the loot of a boss in a sham room, which the hero gets at once

void leaveBossMap();
void send_msg_2_77();  // takes the hero to the main city
