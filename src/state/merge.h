// What is special about a server that has been joined with another one: bundles for sale, and the city that is
// fought for.
#pragma once
#include <array>
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_juhuasuan_tbl{"juhuasuan"};  // row 0 is the bonus for having all others

struct BundleRecord {
  bool known = false;  // the server has told
  std::uint32_t buylog = 0, daylog = 0;
  static constexpr int last = 30;  // of the bundles
  bool bought(int id) const { return id <= last && buylog >> id & 1; }
  bool claimedToday(int id) const { return id <= last && daylog >> id & 1; }
  bool canClaimBonus() const { return bought(0) && !(buylog >> 31); }
};
inline PerLogin<BundleRecord> bundles;
inline Event<> bundlesChanged;
bool g_GetRedDot_CostEffect();  // something can be claimed
void send_msg_2_140();          // which does he have?
void send_msg_2_141(int id);    // buys one; 0: all that he doesn't have
void send_msg_2_142(int id);    // today's gift; 0: the bonus

inline PerLogin<std::array<std::string, 3>> siegeGuilds;  // that hold its tiers; empty: nobody
inline Event<> siegeGuildsChanged;
