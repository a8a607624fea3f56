// The luxury sign-in of the practice world: it has run for twelve days, and the hero has signed most of them.
#include "state/king_sign.h"

#include "base/server_clock.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/games.pb.h"

namespace {

constexpr int points = 802412, card = 802411, given = 260, today = 12, chargedToday = 300;
constexpr int tiers[today] = {1, 2, 1, 0, 3, 1, 1, 2, 0, 1, 2, 1};

class SignIn {
 public:
  explicit SignIn(Player& player) : player(player), counts(player.character.grown["kingSign"]) {
    player.character.resources.try_emplace(points, given);
    for (int day = 0; day < today; ++day) signs[day] = tiers[day];
    tell();
  }

  void makeUp(int day, int tier) {
    constexpr int cards[] = {0, 1, 2, 4};  // as the activity's row of huodongzi says
    if (day < 0 || day >= today || signs[day] || tier < silverSign || tier > kingSign) return;
    if (!spend(player, {{card, cards[tier]}})) return;
    signs[day] = tier;
    tell();
  }

  void watchPoints() {
    if (held(player.character, points) != told) tell();
  }

 private:
  void tell() {
    constexpr int secondsOfDay = 24 * 60 * 60, any = 4;
    games::KingSign all;
    const std::int64_t midnight = server.time() - static_cast<std::int64_t>(server.ofDay());
    all.set_ubegintime(static_cast<std::uint32_t>(midnight - today * secondsOfDay));
    counts.clear();
    for (const auto& [day, tier] : signs) {
      auto& entry = *all.add_days();
      entry.set_day(day);
      entry.set_nsignlev(tier);
      ++counts[tier];
      counts[any] += tier > 0;
    }
    auto& present = *all.add_days();
    present.set_day(today);
    present.set_ncharge(chargedToday);
    present.set_nsignlev(silverSign);
    told = held(player.character, points);
    all.set_ntotaljifen(given);
    all.set_nusedjifen(given - static_cast<int>(told));
    all.set_nsilvercount(counts[silverSign]);
    all.set_ngoldcount(counts[goldSign]);
    all.set_nkingcount(counts[kingSign]);
    all.set_nanycount(counts[any]);
    player.reply(all);
  }

  Player& player;
  std::map<int, int>& counts;  // days signed, by tier
  std::map<int, int> signs;    // tiers by day
  std::int64_t told = 0;
};

const Feature signIn{[](Player& player) {
  const auto signIn = std::make_shared<SignIn>(player);
  player.every(0.25, [signIn] { signIn->watchPoints(); });
  player.on<games::MakeUpSign>([signIn](const auto& sign) { signIn->makeUp(sign.day(), sign.tier()); });
}};

}  // namespace
