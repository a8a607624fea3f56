// Lucky star: eight cards with a prize under each.
#pragma once
#include <array>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_luckstartimes_tbl{"luckstartimes"};  // rewards for the number of turned cards

struct LuckyStarRecord {
  struct Card {
    int itemid = 0, count = 0;
    bool turned = false;
    bool operator==(const Card&) const = default;
  };
  static constexpr int cards = 8;
  using Deal = std::array<Card, cards>;
  Deal info;
  int totaltimes = 0, lefttimes = 0;  // cards turned so far, and cards that can still be turned
  int gettimes = 0;                   // claimed rewards for turned cards
  bool bUp = false;                   // the player takes part in tonight's draw

  TableRow nextReward() const { return mydb_luckstartimes_tbl[gettimes + 1]; }
};
inline PerLogin<LuckyStarRecord> luckyStar;
inline Event<> luckyStarTold;
inline Event<int> luckyCardTurned;  // the card's place, from 0
void send_msg_2_159();              // asks for the state
void send_msg_2_158(int card);      // turns the card at a place, from 0
void send_msg_2_160();              // claims the next reward for turned cards
