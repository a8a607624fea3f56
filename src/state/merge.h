// Features of merged servers: bundles for sale, and the guilds that hold the contested city.
#pragma once
#include <array>
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_juhuasuan_tbl{"juhuasuan"};  // row 0 is the bonus for having all others

struct BundleRecord {
  bool known = false;  // whether the server has told the state
  std::uint32_t buylog = 0, daylog = 0;
  static constexpr int last = 30;  // the last bundle
  bool bought(int id) const { return id <= last && buylog >> id & 1; }
  bool claimedToday(int id) const { return id <= last && daylog >> id & 1; }
  bool canClaimBonus() const { return bought(0) && !(buylog >> 31); }
};
inline PerLogin<BundleRecord> bundles;
inline Event<> bundlesChanged;
bool g_GetRedDot_CostEffect();  // whether something can be claimed
void send_msg_2_140();          // asks for the state
void send_msg_2_141(int id);    // buys a bundle; 0: all that the hero doesn't have yet
void send_msg_2_142(int id);    // claims today's gift of a bundle; 0: the bonus

inline PerLogin<std::array<std::string, 3>> siegeGuilds;  // the guild that holds each tier of the city; empty: nobody
inline Event<> siegeGuildsChanged;
