/*
 * Finds places for notices by trying a grid of positions and taking the cheapest, where the price
 * is the distance moved plus penalties for what would be covered. standAside() searches the free
 * part of the world and weighs fighters, NPC words and other notices; standBesideWords() searches
 * a page and weighs the words and buttons collected from the open windows. Both leave a notice
 * alone if nothing is in its way. PushNotice() places a notice once, while keepAside() repeats a
 * move until it returns false.
 */
#include "base/notices.h"

#include <algorithm>
#include <array>
#include <limits>
#include <ranges>

#include "base/covered.h"
#include "base/screen_stack.h"
#include "engine/change.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/skin.h"

namespace {

Rect placeOf(const Node& node) {
  const Vec2 corner = node.screenPoint({0, 0});
  return {corner.x, corner.y, node.size().width, node.size().height};
}

// The words and buttons on a page, and what floats above it.
struct Content {
  std::vector<Rect> words, buttons;

  void add(const Node& node) {
    if (!node.visible() || node.opacity() == 0) return;
    // Marks where this node's entries begin, so that the clipping below removes only what the node
    // and its descendants have added, not what came from its siblings.
    const std::size_t wordsBefore = words.size(), buttonsBefore = buttons.size();
    constexpr float highestLine = 60;  // higher rows are parts of a page
    // Between a name and its value, a notice would read as a part of the row.
    if (node.isRow && node.size().height < highestLine) words.push_back(placeOf(node));
    const auto* label = dynamic_cast<const Label*>(&node);
    const auto* image = dynamic_cast<const Image*>(&node);
    const StandIn* const art = image ? standInFor(image->path()) : nullptr;  // it may consist of words
    if (label && !label->text().empty()) {
      const Rect text = label->textPlace();
      const Vec2 corner = label->screenPoint({text.x, text.y});
      words.push_back({corner.x, corner.y, text.width, text.height});
    } else if (dynamic_cast<const DigitLabel*>(&node) || (art && !art->text.empty())) {
      words.push_back(placeOf(node));
    } else if (node.hasHandler() && node.size().width < designSize.width) {
      buttons.push_back(placeOf(node));
    }
    for (const Held<Node>& child : node.children()) add(*child);
    const auto isHidden = [&node](const Rect& place) {  // scrolled out of a list
      return node.clipsTouch({place.x + place.width / 2, place.y + place.height / 2});
    };
    words.erase(std::remove_if(words.begin() + std::ptrdiff_t(wordsBefore), words.end(), isHidden), words.end());
    buttons.erase(std::remove_if(buttons.begin() + std::ptrdiff_t(buttonsBefore), buttons.end(), isHidden), buttons.end());
  }
};

std::vector<NodeRef> avoided;

// The places of the other notices that the player is reading, without gains that wait for their turn.
std::vector<Rect> placesOfOthers(const Node& notice) {
  std::vector<Rect> taken;
  for (const NodeRef& widget : avoided)
    if (widget->onScreen() && widget->size().width > 0) taken.push_back(placeOf(*widget));
  for (const Held<Node>& other : G_NoticeLayer().children()) {
    // PushNotice() adds the notice's own screen to the layer before it is placed. Without this
    // check the notice would be in its own way.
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
  // The present place is kept if nothing is met there, even outside `world`, which limits only the
  // search.
  if (std::ranges::none_of(std::array{&heads, &bodies, &blows, &others},
                           [&](const auto* places) { return covers(*places, now); }) &&
      !isCovered(own))
    return true;
  // Cuts strips off the left side while words cover them. If that uses up the whole width, no
  // corner is tried and the result is false.
  for (; world.width > 0 && isCovered({world.x, world.y, sideways, world.height}); world.width -= sideways)
    world.x += sideways;  // beside what an NPC says
  Vec2 best;
  float shortest = std::numeric_limits<float>::max();
  for (float y = world.y; y + height <= world.top(); y += upwards)
    for (float x = world.x; x + width <= world.right(); x += sideways) {
      constexpr float restless = 300, unwelcome = 1000, lastResort = 2000;  // the price of covering another notice is the highest
      if (covers(heads, {x, y})) continue;
      // A penalty is the detour worth making. A clear place 350 away costs 350, one 20 away under
      // damage numbers 20 + 300 = 320, so the nearer one wins; over a body it would cost 1020 and
      // lose.
      const float way = length(Vec2{x, y} - now) + (covers(blows, {x, y}) ? restless : 0) +
                        (covers(bodies, {x, y}) ? unwelcome : 0) + (covers(others, {x, y}) ? lastResort : 0);
      if (way < shortest) {
        shortest = way;
        best = {x, y};
      }
    }
  if (shortest == std::numeric_limits<float>::max()) return false;
  // `best` and `now` are screen points, but position() is relative to the parent, so only their
  // difference is applied.
  notice.setPosition(notice.position() + best - now);
  return true;
}

void standBesideWords(Node& notice) {
  Content content;
  for (const Held<Node>& other : G_MsgLayer().children())
    if (other.get() != &notice && other->visible() && other->z() >= 0 && other->size().height > 0 && !other->children().empty())
      content.words.push_back(placeOf(*other));
  // Goes from the top window down and stops at the first that covers the world, so words below
  // that one push nothing away.
  for (const Held<Node>& window : std::views::reverse(G_UILayer().children())) {
    content.add(*window);
    if (coversWorld(*window)) break;
  }
  const Size size = notice.size();
  const auto priceOf = [&](Vec2 corner) {
    constexpr float margin = 8;
    const Rect own{corner.x - margin, corner.y, size.width + 2 * margin, size.height};
    const auto covered = [&own](const std::vector<Rect>& places) {
      return static_cast<float>(std::ranges::count_if(places, [&own](const Rect& place) { return meet(place, own); }));
    };
    return 1000 * covered(content.words) + 100 * covered(content.buttons);
  };
  constexpr Rect page{24, 24, 1286, 656};  // without its title
  constexpr float step = 10;
  // This is compared with screen rectangles, so the parent's origin must be the corner of the
  // screen.
  const Vec2 now = notice.position();
  Vec2 best = now;
  float lowest = priceOf(now);
  if (lowest == 0) return;
  for (float y = page.y; y + size.height <= page.top(); y += step)
    for (float x = page.x; x + size.width <= page.right(); x += step) {
      const float way = length(Vec2{x, y} - now);
      // The way alone is the least that a corner can cost. A notice that covers one button starts
      // at 100, so corners 100 or more away are skipped without counting what they cover.
      if (way >= lowest) continue;  // it can't be better, whatever is there
      const float price = way + priceOf({x, y});
      if (price < lowest) {
        lowest = price;
        best = {x, y};
      }
    }
  notice.setPosition(best);
}

Timer keepAside(std::function<bool()> move) {
  struct Top {
    NodeRef window;
    bool exists = false;  // the window may be gone by now
    bool operator==(const Top&) const = default;
  };
  return every(everyFrame, [move = std::move(move), before = Top(), wait = 0.f](float seconds) mutable {
    constexpr float pause = 0.1f;
    const auto& windows = G_UILayer().children();
    const Top now = windows.empty() ? Top() : Top{NodeRef(*windows.back()), true};
    wait -= seconds;
    // changeTo() stands first so that `before` is updated even when the pause is over; otherwise
    // the same window would count as new again in the next frame.
    if (!changeTo(before, now) && wait > 0) return true;
    wait = pause;
    return move();
  });
}

bool coversAnother(const Node& notice) {
  return std::ranges::any_of(placesOfOthers(notice), [own = placeOf(notice)](const Rect& other) { return meet(own, other); });
}

void noticesAvoid(Node& widget) {
  std::erase_if(avoided, [](const NodeRef& gone) { return !gone; });
  avoided.emplace_back(widget);
}

void PushNotice(NodeRef root) {
  if (!root || root->parent() || root->children().empty()) return;
  // The notice has to be on the layer first, since standAside() needs its place on the screen. If
  // there is no room, it stays where its layout has put it.
  G_NoticeLayer().add(Held<Node>(root.get()));
  standAside(*root->children().front());
}
