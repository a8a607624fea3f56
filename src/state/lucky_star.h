// Lucky star: eight cards with a prize under each.
#pragma once
#include <array>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_luckstartimes_tbl{"luckstartimes"};  // rewards for turning many

struct LuckyStarRecord {
  struct Card {
    int itemid = 0, count = 0;
    bool turned = false;
    bool operator==(const Card&) const = default;
  };
  using Deal = std::array<Card, 8>;
  Deal info;
  int totaltimes = 0, lefttimes = 0;  // cards turned, and how many can be
  int gettimes = 0;                   // rewards had for them
  bool bUp = false;                   // he takes part in tonight's draw

  TableRow nextReward() const { return mydb_luckstartimes_tbl[gettimes + 1]; }
};
inline PerLogin<LuckyStarRecord> luckyStar;
inline Event<> luckyStarTold;
inline Event<int> luckyCardTurned;  // its place, from 0
void send_msg_2_159();              // how do the cards lie?
void send_msg_2_158(int card);      // turns the one at this place, from 0
void send_msg_2_160();              // claims the next reward for many
