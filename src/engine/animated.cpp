#include "engine/animated.h"

#include "engine/stage.h"

namespace {

// Never destroyed, since static nodes may be destroyed later when the client ends.
auto& animated = *new std::vector<Ref<Animated>>;

void passAll(float seconds) {
  // By index, since the end of an animation may start others. Those begin with the next frame.
  const std::size_t started = animated.size();
  for (std::size_t i = 0; i < started; ++i) {
    const Held<Animated> node(animated[i].get());
    if (node && node->isBelow(stage())) node->pass(seconds);
  }
  std::erase_if(animated, [](const Ref<Animated>& node) { return !node; });
}
[[maybe_unused]] const bool joined = (animateEveryFrame(passAll), true);

}  // namespace

Animated::Animated() { animated.emplace_back(this); }
