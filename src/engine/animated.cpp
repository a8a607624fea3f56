#include "engine/animated.h"

#include "engine/stage.h"

namespace {

// Never destroyed, for nodes may go after it at the end of the client.
auto& animated = *new std::vector<Ref<Animated>>;

void passAll(float seconds) {
  // By index, for an animation's end may start others; those begin with the next frame.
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
