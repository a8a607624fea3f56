// Payments of the practice world cost no real money. The player gets the ingots at once, and the rewards for recharging.
#include <algorithm>
#include <limits>

#include "base/globals.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/recharges.h"
#include "proto/activities.pb.h"
#include "state/amounts.h"
#include "state/chat.h"
#include "state/free_payments.h"
#include "state/welfare.h"

namespace {

constexpr const char* needed = "花费元宝数量|nNeedMoney";  // column: the ingots that a VIP level needs in all

int& rechargedInAll(PracticeCharacter& character) {
  return keptFrom(mydb_vipconfig_tbl[character.vip][needed], character.grown["recharged in all"], 0);
}

void buyIngots(Player& player, int count) {
  int& doubled = doneIn(editionOf(player.character), player.character.grown["doubled"])[0];
  const bool doubles = pricesOf(PageType::doubleRecharge) && !std::exchange(doubled, 1);
  reward(player, {{ingots, count * (doubles ? 2 : 1)}});
}

void countRecharge(Player& player, const Payment& payment) {
  PracticeCharacter& character = player.character;
  const int counted = countedFor(payment);
  rechargedToday(character) += counted;
  character.badges += counted;
  raiseVip(player, sumOf(rechargedInAll(character), ingotsFor(payment)));
  logic::HeroRecord news;
  news.set_nowbadge(character.badges);
  news.set_maxbadge(badgesEver(character) += counted);
  player.alters(news);
}

// Nobody may believe that he has been charged. A new player reads a window after his first payment, which he has to close. After
// that, a line floats over the page on which he has tapped.
void tellThatItWasFree(Player& player, int yuan) {
  const std::string price = std::to_string(yuan) + "元";
  int& knows = keptFrom(fromBefore(player.character, 1), player.character.grown["free payments"], 0);
  if (!std::exchange(knows, 1)) return paymentWasFree("这里是练习世界，不收真钱。\n这" + price + "没有扣款，以后也一样。");
  logic::ChatMessage told;
  told.set_btchattype(chatTypes::midSys);
  told.set_szchatmsg(utf2asc("练习世界不收真钱，" + price + "没有扣款"));
  player.reply(told);
}

// VIP experience also grows while the player is in the world, up to a share of what the next level needs. Without any payment, it
// leads to the first level.
void gainVipExperience(Player& player) {
  constexpr int atFirst = 3990;
  int& gained = keptFrom(fromBefore(player.character, atFirst), player.character.grown["vip experience"], 0);
  // Characters that an earlier version has saved may have gained experience that didn't count towards the first level.
  raiseVip(player, sumOf(badgesEver(player.character), gained));
  const auto tell = [&player, &gained] {
    activities::VipExperience told;
    told.set_vipexp(gained);
    told.set_gainsonline(true);
    player.reply(told);
  };
  tell();
  player.listen(player.pays, [tell](const Payment&) { tell(); });
  player.every(std::max(1., globalValue(Global::vipExperienceInterval).number()), [&player, &gained, tell] {
    const TableRow now = mydb_vipconfig_tbl[player.character.vip], next = mydb_vipconfig_tbl[player.character.vip + 1];
    const int limit = static_cast<int>(next[needed] * now["赠送点数限制比例"] / 10'000);
    const int more = std::min<int>(now["增加经验点数"], limit - gained);
    if (more <= 0) return;
    gained += more;
    raiseVip(player, sumOf(rechargedInAll(player.character), more));
    saveAccountsSoon();
    tell();
  });
}

const Feature payments{[](Player& player) {
  gainVipExperience(player);
  player.listen(paymentWanted, [&player](const Payment& payment) {
    const bool isCard = payment.payId == monthlyCard.payId || payment.payId == lifetimeCard.payId;
    if (payment.kind == 1 && !isCard) buyIngots(player, ingotsFor(payment));
    countRecharge(player, payment);
    player.pays(payment);
    tellThatItWasFree(player, payment.yuan);
  });
}};

}  // namespace

void raiseVip(Player& player, std::int64_t recharged) {
  PracticeCharacter& character = player.character;
  int& inAll = rechargedInAll(character);
  inAll = static_cast<int>(std::clamp<std::int64_t>(recharged, inAll, std::numeric_limits<int>::max()));
  while (mydb_vipconfig_tbl.has(character.vip + 1) && mydb_vipconfig_tbl[character.vip + 1][needed] <= inAll) {
    ++character.vip;
    character.grown["vip experience"][0] = 0;
  }
  logic::HeroRecord news;
  news.set_viplevel(character.vip);
  player.alters(news);
}
