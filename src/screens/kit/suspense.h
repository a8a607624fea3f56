// While a draw's animation runs, gains aren't announced elsewhere, so that the result stays a surprise:
//   const Suspense suspense{[this] { return ring.busy(); }};
#pragma once
#include <algorithm>
#include <functional>
#include <vector>

#include "engine/timer.h"

class Suspense {
 public:
  explicit Suspense(std::function<bool()> lasts) : lasts(std::move(lasts)) { all.push_back(this); }
  Suspense(const Suspense&) = delete;
  Suspense& operator=(const Suspense&) = delete;
  ~Suspense() { std::erase(all, this); }

  // Whether the player may read what came at this run time. The answer that starts an animation may follow what it has brought.
  static bool isOver(double came) {
    constexpr double startsWithin = 0.1;
    return runTime() >= came + startsWithin && std::ranges::none_of(all, [](const Suspense* one) { return one->lasts(); });
  }

 private:
  const std::function<bool()> lasts;
  static inline std::vector<const Suspense*> all;
};
