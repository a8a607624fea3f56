#include "base/notices.h"

#include <algorithm>
#include <array>
#include <limits>

#include "base/covered.h"
#include "base/screen_stack.h"

namespace {

Rect placeOf(const Node& node) {
  const Vec2 corner = node.screenPoint({0, 0});
  return {corner.x, corner.y, node.size().width, node.size().height};
}

// The places of the other notices that the player is reading, without texts that fly past and gains that wait for their turn.
std::vector<Rect> placesOfOthers(const Node& notice) {
  std::vector<Rect> taken;
  for (const Held<Node>& other : G_NoticeLayer().children()) {
    if (notice.isBelow(*other) || !other->visible() || other->children().empty()) continue;
    const Node& first = *other->children().front();
    if (first.opacity()) taken.push_back(placeOf(other->size() == designSize ? first : *other));
  }
  return taken;
}

}  // namespace

bool standAside(Node& notice) {
  Rect world{410, 250, 630, 340};              // what the HUD leaves free
  constexpr float sideways = 20, upwards = 4;  // small steps up, since the next notice may need the room that is left below heads
  const std::vector<Rect> heads = headsInFight(), bodies = bodiesInFight(), blows = blowsInFight(),
                          others = placesOfOthers(notice);
  const Rect own = placeOf(notice);
  const float width = own.width, height = own.height;
  const Vec2 now{own.x, own.y};
  const auto covers = [&](const std::vector<Rect>& places, Vec2 corner) {
    return std::ranges::any_of(places, [&](const Rect& place) { return meet(place, {corner.x, corner.y, width, height}); });
  };
  if (std::ranges::none_of(std::array{&heads, &bodies, &blows, &others},
                           [&](const auto* places) { return covers(*places, now); }) &&
      !isCovered(own))
    return true;
  for (; world.width > 0 && isCovered({world.x, world.y, sideways, world.height}); world.width -= sideways)
    world.x += sideways;  // beside what an NPC says
  Vec2 best;
  float shortest = std::numeric_limits<float>::max();
  for (float y = world.y; y + height <= world.top(); y += upwards)
    for (float x = world.x; x + width <= world.right(); x += sideways) {
      constexpr float restless = 300, unwelcome = 1000, lastResort = 2000;  // the price of covering another notice is the highest
      if (covers(heads, {x, y})) continue;
      const float way = length(Vec2{x, y} - now) + (covers(blows, {x, y}) ? restless : 0) +
                        (covers(bodies, {x, y}) ? unwelcome : 0) + (covers(others, {x, y}) ? lastResort : 0);
      if (way < shortest) shortest = way, best = {x, y};
    }
  if (shortest == std::numeric_limits<float>::max()) return false;
  notice.setPosition(notice.position() + best - now);
  return true;
}

bool coversAnother(const Node& notice) {
  return std::ranges::any_of(placesOfOthers(notice), [own = placeOf(notice)](const Rect& other) { return meet(own, other); });
}

void PushNotice(NodeRef root) {
  if (!root || root->parent() || root->children().empty()) return;
  G_NoticeLayer().add(Held<Node>(root.get()));
  standAside(*root->children().front());
}
