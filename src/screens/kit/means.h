// What the hero can pay, and how far he has come. Whether he may buy, exchange or claim something, a server tells for the
// moment of its answer: whoever shows that asks again when the hero's means have changed. A new day may bring him more.
#pragma once
#include <array>
#include <cstdint>
#include <utility>

#include "base/calendar.h"
#include "base/roles.h"
#include "engine/timer.h"
#include "state/items.h"

class Means {
 public:
  enum What { all, ingots };  // ingots tell of recharges and spending
  explicit Means(What what = all) : what(what) {}

  // Whether they have changed since it last said so; at most every few seconds, for in a fight they change all the time.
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
  double next = 0;  // when it may say so again
  const Listening bag = itemsChanged.listen([this] { itemsMoved = what == all; });
};
