// Nobody pays in the practice world: ingots come at once.
#include "practice/player.h"
#include "state/shop.h"

namespace {

constexpr int ingotsForAYuan = 10;

const Feature payments{[](Player& player) {
  player.listen(paymentWanted, [&player](int, int yuan) {
    player.character.ingots += yuan * ingotsForAYuan;
    saveAccounts();
    logic::HeroRecord purse;
    purse.set_dwzhugold(player.character.ingots);
    player.reply(purse);
  });
}};

}  // namespace
