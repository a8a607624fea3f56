// Nobody pays in the practice world: ingots come at once, and whatever players are promised for recharging.
#include <limits>

#include "practice/belongings.h"
#include "practice/kept.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/recharges.h"
#include "state/amounts.h"
#include "state/welfare.h"

namespace {

constexpr int ingots = 701002;
constexpr const char* needed = "花费元宝数量|nNeedMoney";  // for a VIP level, in all

void buyIngots(Player& player, int count) {
  const bool doubles = pricesOf(PageType::doubleRecharge) && !std::exchange(player.character.grown["doubled"][0], 1);
  reward(player, {{ingots, count * (doubles ? 2 : 1)}});
}

void countRecharge(Player& player, int count) {
  PracticeCharacter& character = player.character;
  character.badges += count;
  int& recharged = keptFrom(mydb_vipconfig_tbl[character.vip][needed], character.grown["recharged in all"], 0);
  recharged = static_cast<int>(std::min(sumOf(recharged, count), std::int64_t{std::numeric_limits<int>::max()}));
  while (mydb_vipconfig_tbl.has(character.vip + 1) && mydb_vipconfig_tbl[character.vip + 1][needed] <= recharged) ++character.vip;
  logic::HeroRecord news;
  news.set_viplevel(character.vip);
  news.set_nowbadge(character.badges);
  news.set_maxbadge(badgesEver(character) += count);
  player.alters(news);
}

const Feature payments{[](Player& player) {
  player.listen(paymentWanted, [&player](const Payment& payment) {
    const bool isCard = payment.payId == monthlyCard.payId || payment.payId == lifetimeCard.payId;
    if (payment.kind == 1 && !isCard) buyIngots(player, ingotsFor(payment));
    rechargedToday(player.character) += countedFor(payment);
    countRecharge(player, ingotsFor(payment));
    player.pays(payment);
  });
}};

}  // namespace
