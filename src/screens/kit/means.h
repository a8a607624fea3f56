// Detects changes of what the hero owns and has reached. A server's answer about what he can buy, exchange or claim is only valid
// for that moment, so pages ask again after such a change, or when a new day begins.
#pragma once
#include <array>
#include <cstdint>
#include <utility>

#include "base/calendar.h"
#include "engine/timer.h"
#include "state/items.h"
#include "world/roles.h"

class Means {
 public:
  enum What { all, ingots };  // ingots: enough for activities about recharging and spending
  explicit Means(What what = all) : what(what) {}

  // Whether the means have changed since this last returned true. That happens at most every few seconds, since they change all
  // the time in a fight.
  bool changed() {
    constexpr double pause = 5;
    if (runTime() < next) return false;
    const auto before = std::exchange(figures, now());
    if (!std::exchange(itemsMoved, false) && before == figures) return false;
    next = runTime() + pause;
    return true;
  }

 private:
  std::array<std::int64_t, 5> now() const {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (what == ingots) return {today(), hero->dwZhuGold};
    return {today(), hero->dwZhuGold, hero->dwGold, hero->dwLevel, hero->VIPLevel};
  }

  const What what;
  std::array<std::int64_t, 5> figures = now();
  bool itemsMoved = false;
  double next = 0;  // run time from which changed() may return true again
  const Listening bag = itemsChanged.listen([this] { itemsMoved = what == all; });
};
