// The bosses that a guild raises: its members feed them, its masters call them.
#pragma once
#include <map>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_clanboss_tbl{"clanboss"};

struct GuildBoss {
  int lev = 1;       // up to topLevel
  int feed = 0;      // satiety towards the next level
  int calltime = 0;  // how often it was called today
  static constexpr int topLevel = 3;
};
struct GuildBosses {
  std::map<int, GuildBoss> groups;  // all groups of the table, once the server has told any
  int openedBy = 0;                 // the guild whose boss can be fought now, 0 none
  struct {
    std::string clanname;
    int bossid = 0;
    double endsAt = 0;  // in run time
  } here;               // the boss on the hero's map
};
inline PerLogin<GuildBosses> GuildBossInfo;
inline Event<> guildBossesChanged;
inline Event<> guildBossHereChanged;

// The row of a group at a level. The rows change with the number of days since the server opened.
TableRow getClanBossKeyByTemaidAndLev(int group, int level);

void Send_Msg_29_26();                         // asks for the state of the bosses
void Send_Msg_29_28(int group, bool ingots);   // feeds a boss for gold or ingots
void Send_Msg_29_32(int group, bool useItem);  // calls a boss; the item keeps other guilds out
void Send_Msg_29_36();                         // enters the map of the called boss
