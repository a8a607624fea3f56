/*
 * Remembers since when nodes have been waiting, so that they turn pale after a quarter of a
 * second.
 */
#include "engine/pale.h"

#include <algorithm>
#include <vector>

#include "engine/timer.h"

namespace {

struct Wait {
  NodeRef node;
  Timer unnoticed;  // runs until the node becomes pale
};
std::vector<Wait> waits;

}  // namespace

void waitBegins(Node& node) {
  constexpr double flicker = 0.25;  // seconds
  std::erase_if(waits, [&node](const Wait& wait) { return !wait.node || !wait.node->waiting() || wait.node.get() == &node; });
  waits.push_back({NodeRef(node), after(flicker, [ref = NodeRef(node)] { ref->changed(); })});
}

// An entry can outlast its wait until the next waitBegins(), so ask only about a node that still
// waits.
bool looksPale(const Node& node) {
  const auto wait = std::ranges::find_if(waits, [&node](const Wait& wait) { return wait.node.get() == &node; });
  return wait != waits.end() && !wait->unnoticed.running();
}
