// What the hero can pay, and how far he has come. Whether he may buy, exchange or claim something, a server tells for the
// moment of its answer: whoever shows that asks again when the hero's means have changed.
#pragma once
#include <array>
#include <cstdint>
#include <utility>

#include "base/roles.h"
#include "state/items.h"

class Means {
 public:
  enum What { all, ingots };  // ingots tell of recharges and spending
  explicit Means(What what = all) : what(what) {}

  // Since the last time that somebody asked this.
  bool changed() {
    const auto before = std::exchange(figures, now());
    return std::exchange(itemsMoved, false) || before != figures;
  }

 private:
  std::array<std::int64_t, 4> now() const {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (what == ingots) return {hero->dwZhuGold};
    return {hero->dwZhuGold, hero->dwGold, hero->dwLevel, hero->VIPLevel};
  }

  const What what;
  std::array<std::int64_t, 4> figures = now();
  bool itemsMoved = false;
  const Listening bag = itemsChanged.listen([this] { itemsMoved = what == all; });
};
