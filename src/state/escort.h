// Escorts: players accompany carts across the maps for their content. A friend can help, and other players can attack.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_yunbiao_tbl{"yunbiao"};  // qualities of carts

struct EscortCart {
  std::int64_t dwOnlyID = 0;  // the player who escorts the cart
  std::string name;           // that player's name
  int quality = 1;
  double leftAt = 0, arrivesAt = 0;
  double progress() const;  // share of the way that the cart has covered, 0 to 1
};
struct Escorts {
  int escortsLeft = 0, interceptionsLeft = 0, helpsLeft = 0;  // today
  int quality = 1;                                            // of the cart that the hero would escort next
  std::int64_t helper = 0;                                    // the friend who helps
  std::vector<EscortCart> carts;
  bool isOnItsWay() const;  // whether the hero's own cart is on its way
};
inline PerLogin<Escorts> escorts;
inline Event<> escortsChanged;

void refreshCart();
void inviteToEscort(std::int64_t onlyId);
void startEscort();
void meetCart(std::int64_t onlyId);  // helps a friend's cart, or attacks another player's
