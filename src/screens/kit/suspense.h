// While a draw's animation runs, gains aren't announced elsewhere, so that the result stays a surprise:
//   const Suspense suspense{[this] { return ring.busy(); }};
#pragma once
#include <algorithm>
#include <functional>
#include <vector>

class Suspense {
 public:
  explicit Suspense(std::function<bool()> lasts) : lasts(std::move(lasts)) { all.push_back(this); }
  Suspense(const Suspense&) = delete;
  Suspense& operator=(const Suspense&) = delete;
  ~Suspense() { std::erase(all, this); }

  static bool isOn() {
    return std::ranges::any_of(all, [](const Suspense* one) { return one->lasts(); });
  }

 private:
  const std::function<bool()> lasts;
  static inline std::vector<const Suspense*> all;
};
