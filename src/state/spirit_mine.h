// The spirit-stone mine: nine veins to dig, a ranking of those who dig most, and goods for stones.
#pragma once
#include <set>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_mineshop_tbl{"mineshop"};
inline constexpr int mineVeins = 9;
enum MineWay { forIngots = 1, forBadges };

struct MineRecord {
  bool known = false;
  int mine = 0, minehistory = 0;  // stones held, and gained in this activity
  struct Goods {
    int index = 0;  // row of mineshop
    int buyTimes = 0, totalTimes = 0;
    // The stones that the hero must have gained to buy this.
    int threshold() const { return mydb_mineshop_tbl[index]["历史矿石"]; }
  };
  std::vector<Goods> goods;
  std::set<int> dug;  // veins that the hero has dug, from 1
  struct Player {
    int rank = 0;  // -1: not listed
    std::string rolename;
    int integral = 0;
  };
  bool isRankingKnown = false;
  std::vector<Player> sortData;  // the best first; the hero's own at the end if he isn't listed
};
inline PerLogin<MineRecord> MineInfo;
inline Event<> spiritMineChanged;
inline Event<int, int> mineDug;  // the vein, and the factor on the usual yield

Sent send_msg_2_145(int position, MineWay);  // digs at a vein; -1: any that is left
void send_msg_2_146();                       // asks for the state
void send_msg_2_147(int goods, int count);   // buys goods
void send_msg_2_148();                       // asks for the ranking
