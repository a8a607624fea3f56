// Nobody pays in the practice world: ingots come at once.
#include "practice/belongings.h"
#include "practice/player.h"
#include "state/shop.h"

namespace {

constexpr int ingots = 701002, ingotsForAYuan = 10;

const Feature payments{[](Player& player) {
  player.listen(paymentWanted,
                [&player](int, int yuan) { reward(player, {{ingots, yuan * ingotsForAYuan}}); });
}};

}  // namespace
