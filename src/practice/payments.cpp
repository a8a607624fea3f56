// Nobody pays in the practice world: ingots come at once.
#include "practice/belongings.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "state/welfare.h"

namespace {

constexpr int ingots = 701002;

const Feature payments{[](Player& player) {
  player.listen(paymentWanted, [&player](const Payment& payment) {
    const bool isCard = payment.payId == monthlyCard.payId || payment.payId == lifetimeCard.payId;
    if (payment.kind == 1 && !isCard) reward(player, {{ingots, ingotsFor(payment)}});
    rechargedToday(player.character) += ingotsFor(payment);
    player.pays(payment);
  });
}};

}  // namespace
