// The boss on whose map the hero is: who hurts it, what it leaves, and the way out.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "state/bosses.h"

struct BossMap {
  int kind = 0, boss = 0;
  int floor = 0;          // of the illusion realm or the dark hall
  bool shamRoom = false;  // the boss is there for him alone
  double endsAt = 0;      // in run time; 0: he may stay
};
inline PerLogin<std::optional<BossMap>> bossMap;
inline Event<> bossMapChanged;

struct BossDamage {
  struct Player {
    std::string szName;
    double Damage = 0;
  };
  Player myInfo;
  std::vector<Player> Infos;  // in any order
  int bossId = 0;
};
inline Event<BossDamage> bossHurt;

inline Event<std::vector<int>> g_FakeBossPlayItemFly;  // what a boss has left in its sham room: the hero has it

void leaveBossMap();
void send_msg_2_77();  // to the main city
