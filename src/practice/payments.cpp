// Nobody pays in the practice world: ingots come at once.
#include "practice/belongings.h"
#include "practice/player.h"
#include "state/shop.h"
#include "state/welfare.h"

namespace {

constexpr int ingots = 701002, ingotsForAYuan = 10;

const Feature payments{[](Player& player) {
  player.listen(paymentWanted, [&player](const Payment& payment) {
    const bool isCard = payment.payId == monthlyCard.payId || payment.payId == lifetimeCard.payId;
    if (payment.kind == 1 && !isCard) reward(player, {{ingots, payment.yuan * ingotsForAYuan}});
  });
}};

}  // namespace
