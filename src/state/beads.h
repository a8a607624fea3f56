// The experience bead, which gathers experience while the hero hunts, until the player claims it.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "state/per_sign_in.h"

inline const Table mydb_ball_tbl{"ball"};  // keyed by the hero's level

struct Bead {
  std::int64_t nowexp = 0;
  int daytime = 0;  // number of claims today
  std::int64_t capacity() const;
  int claimsLeft() const;
  std::string percent() const;  // "12.3%"
  bool isFull() const { return capacity() > 0 && nowexp >= capacity(); }
};
inline PerLogin<Bead> BeadsExpInfo;
inline Event<> beadChanged;

// Automatic claims until the player logs out: 1 once, 2 twice, 3 three times the experience; 0: off.
inline PerSignIn<int> claimsByItself;
bool claimsThreefold(int vipLevel);

void send_msg_20_111(int mode);  // 0 once, 1 twice for gold, 2 three times for ingots
