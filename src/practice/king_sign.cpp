// The luxury sign-in of the practice world. It has run for twelve days when a character first comes, and a veteran has signed on
// most of them.
#include "state/king_sign.h"

#include <algorithm>

#include "base/text.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/editions.h"
#include "practice/mail.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/recharges.h"
#include "proto/games.pb.h"
#include "state/known_items.h"

namespace {

constexpr int card = 802411, given = 260;
constexpr int tiers[] = {1, 2, 1, 0, 3, 1, 1, 2, 0, 1, 2, 1};

class SignIn {
 public:
  explicit SignIn(Player& player) : player(player), counts(player.character.grown["kingSign"]) {
    alter(player, [](PracticeCharacter& character) {
      character.resources.try_emplace(items::signInPoints, fromBefore(character, given));
    });
    told = held(player.character, items::signInPoints);
    earned = std::max(earned, static_cast<int>(told));
    if (signs.empty()) {
      signs[begun] = signInEdition(player.character).begins;
      for (int day = 0; day < std::ssize(tiers); ++day) signs[day] = fromBefore(player.character, tiers[day]);
    }
    signs.try_emplace(rewarded, static_cast<int>(std::ssize(tiers)));
    eachDay(player, [this] { beginDay(); });
  }
  // The player signs by recharging, gets the reward on the next day, and begins anew after the last day, without his points.
  void beginDay() {
    const auto [begins, period] = signInEdition(player.character);
    for (int& day = signs[rewarded]; day < std::min(present(), period); ++day)
      if (const auto sign = signs.find(day); sign != signs.end() && sign->second) sendSignReward(player, day, sign->second);
    if (begins != signs[begun]) {
      signs = {{begun, begins}, {rewarded, 0}};
      alter(player, [](PracticeCharacter& character) { character.resources[items::signInPoints] = 0; });
      told = earned = 0;
    }
    signOn(present(), tierOfToday());
    tell();
  }

  Refusal makeUp(int day, int tier) {
    if (day < 0 || day >= present() || tier < silverSign || tier > kingSign) return Refusal::notPossible;
    if (signs[day]) return Refusal::alreadyHad;
    const Cell cards = pricesOf(PageType::signInDaily)["关键字4描述"];  // "1|2|4": by tier
    const Refusal refusal = charge(player, {{card, Split(cards, "|")[tier - 1]}});
    if (refusal != Refusal::none) return refusal;
    signOn(day, tier);
    sendSignReward(player, day, tier);
    tell();
    return Refusal::none;
  }

  void watchPoints() {
    if (held(player.character, items::signInPoints) != told) tell();
  }

 private:
  int present() { return today() - signs[begun]; }  // from 0
  void signOn(int day, int tier) {
    constexpr int pointsForTier = 10;
    const int before = std::exchange(signs[day], tier);
    if (tier > before) reward(player, {{items::signInPoints, pointsForTier * (tier - before)}});
  }
  int recharged() { return earlierToday(player.character) + rechargedToday(player.character); }
  int tierOfToday() {
    const TableRow day = mydb_wangzheqiandao_tbl[present()];
    int tier = kingSign;
    while (tier > notSigned && recharged() < day[signThreshold(tier)]) --tier;
    return tier;
  }

  void tell() {
    constexpr int any = 4;
    games::KingSign all;
    all.set_ubegintime(static_cast<std::uint32_t>(signInEdition(player.character).beginsAt()));
    counts.clear();
    for (const auto& [day, tier] : signs) {
      if (day < 0) continue;
      auto& entry = *all.add_days();
      entry.set_day(day);
      entry.set_nsignlev(tier);
      if (day == present()) entry.set_ncharge(recharged());
      ++counts[tier];
      counts[any] += tier > 0;
    }
    const std::int64_t before = std::exchange(told, held(player.character, items::signInPoints));
    earned += static_cast<int>(std::max<std::int64_t>(told - before, 0));
    all.set_ntotaljifen(earned);
    all.set_nusedjifen(earned - static_cast<int>(told));
    all.set_nsilvercount(counts[silverSign]);
    all.set_ngoldcount(counts[goldSign]);
    all.set_nkingcount(counts[kingSign]);
    all.set_nanycount(counts[any]);
    player.reply(all);
  }

  Player& player;
  std::map<int, int>& counts;  // days signed, by tier
  static constexpr int begun = -1, rewarded = -2;
  // The tier of each day. `begun`: the date of the first day. `rewarded`: the first day whose reward hasn't been sent.
  std::map<int, int>& signs = player.character.grown["king sign days"];
  std::int64_t told = 0;                                        // the points that the client knows
  int& earned = player.character.grown["king sign points"][0];  // all points that the player has ever had
};

const Feature signIn{[](Player& player) {
  const auto signIn = std::make_shared<SignIn>(player);
  watch(player, [signIn] { signIn->watchPoints(); });
  player.listen(player.pays, [signIn](const Payment&) { signIn->beginDay(); });
  player.on<games::MakeUpSign>([signIn](const auto& sign) { return signIn->makeUp(sign.day(), sign.tier()); });
}};

}  // namespace
