/*
 * Looks up the price and size of a stamina purchase and sends the order to buy.
 */
#include "state/stamina.h"

#include "base/globals.h"
#include "base/messages.h"
#include "proto/logic.pb.h"
#include "state/daily_times.h"

std::int64_t staminaPrice(int purchase) { return purchasePrice(purchase, "体力购买价格|nSPCost"); }
int staminaAtOnce() { return globalValue(Global::EGF_SP_BUYGOTSP); }
void send_msg_2_102() { send(logic::BuyStamina()); }
