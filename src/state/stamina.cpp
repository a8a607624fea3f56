#include "state/stamina.h"

#include <algorithm>

#include "base/messages.h"
#include "base/tables.h"
#include "proto/logic.pb.h"

std::int64_t staminaPrice(int purchase) {
  const int last = static_cast<int>(mydb_buynumcost_tbl.size());
  return mydb_buynumcost_tbl[std::min(purchase, last)]["体力购买价格|nSPCost"];
}
int staminaAtOnce() {
  constexpr int EGF_SP_BUYGOTSP = 601;
  return globalValue(EGF_SP_BUYGOTSP);
}
void send_msg_2_102() { send(logic::BuyStamina()); }
