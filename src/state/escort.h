// Carts that players escort through the land, for what they hold. Friends come along and help; others stop them.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_yunbiao_tbl{"yunbiao"};  // qualities of carts

struct EscortCart {
  std::int64_t dwOnlyID = 0;  // who escorts it
  std::string name;           // his
  int quality = 1;
  double leftAt = 0, arrivesAt = 0;
  double progress() const;  // of its way, from 0 to 1
};
struct Escorts {
  int escortsLeft = 0, interceptionsLeft = 0, helpsLeft = 0;  // today
  int quality = 1;                                            // of the cart that waits for the hero
  std::int64_t helper = 0;                                    // the friend who comes along
  std::vector<EscortCart> carts;
  bool isOnItsWay() const;  // his own
};
inline PerLogin<Escorts> escorts;
inline Event<> escortsChanged;

void refreshCart();
void inviteToEscort(std::int64_t onlyId);
void startEscort();
void meetCart(std::int64_t onlyId);  // helps a friend's, stops another player's
