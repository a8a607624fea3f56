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
    // Privileges ask for so many stones gained.
    int threshold() const { return mydb_mineshop_tbl[index]["历史矿石"]; }
  };
  std::vector<Goods> goods;
  std::set<int> dug;  // from 1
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
inline Event<int, int> mineDug;  // where, and how many times the usual yield

Sent send_msg_2_145(int position, MineWay);  // -1: any vein that is left
void send_msg_2_146();  // how does it stand?
void send_msg_2_147(int goods, int count);  // buys
void send_msg_2_148();  // the ranking
