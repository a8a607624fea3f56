#include "engine/scroll.h"

#include <algorithm>

#include "engine/image.h"
#include "engine/painter.h"
#include "engine/stage.h"

namespace {

constexpr float dragThreshold = 8;                 // pixels
constexpr float wheelStep = 90;                    // pixels per line of the mouse wheel
constexpr float friction = 2.5f;                   // how fast content slows down after a flick
constexpr float pull = 14;                         // how fast content returns that was dragged beyond its end
constexpr float slow = 12;                         // pixels per second; slower content stops
constexpr float fast = 6000;                       // pixels per second; the highest speed that a flick gives
constexpr float barStays = 0.6f, barFades = 0.3f;  // seconds

}  // namespace

Scroll::Scroll() : inner(&addNew<Node>()) {
  inner->setAnchor({0, 0});
  setTouchable(true);
}

void Scroll::setDirection(Direction direction) {
  heading = direction;
  gone = 0;
  stop();
  sizeChanged();
}

void Scroll::setContentSize(Size size) {
  const bool same = size == inner->size();
  inner->setSize(size);
  place(same ? gone : within(gone));  // content of the same size stays where a finger has dragged it, even beyond the end
}

void Scroll::sizeChanged() { place(within(gone)); }

float Scroll::range() const { return std::max(0.f, along(inner->size()) - viewLength()); }
float Scroll::within(float way) const { return std::clamp(way, 0.f, range()); }

void Scroll::place(float way) {
  gone = way;
  const float top = size().height - inner->size().height;
  inner->setPosition(vertical() ? Vec2{0, top + gone} : Vec2{-gone, top});
  news = true;
  wake();
  moved();
}

// --- Moved by the client

float Scroll::offset() const { return vertical() ? inner->position().y : inner->position().x; }
void Scroll::setOffset(float offset, float seconds) {
  moveTo(vertical() ? offset - size().height + inner->size().height : -offset, seconds);
}
void Scroll::toStart(float seconds) { moveTo(0, seconds); }
void Scroll::toEnd(float seconds) { moveTo(range(), seconds); }
bool Scroll::atStart() const { return gone <= 0; }
bool Scroll::atEnd() const { return gone >= range(); }

void Scroll::moveTo(float way, float seconds) {
  stop();
  target = std::round(within(way));
  if (seconds <= 0) return place(target);
  motion = Motion::led;
  from = gone;
  duration = seconds;
  passed = 0;
  wake();
}

void Scroll::stop() {
  motion = Motion::none;
  speed = 0;
}

void Scroll::onScroll(std::function<void()> tell) { handler = std::move(tell); }

// --- Moved by the player

bool Scroll::dragged(const Touch& touch) {
  const Transform own = toScreen().inverse();
  const auto wayFrom = [&](Vec2 point) {
    const Vec2 way = own(touch.point) - own(point);
    return vertical() ? Vec2{way.y, way.x} : Vec2{-way.x, way.y};  // along, across
  };
  if (motion != Motion::dragged) {
    // A finger that touches fast-moving content only stops it, and presses no button in it.
    const bool caught = touch.phase == Phase::began && std::abs(speed) > 60;
    const Vec2 whole = wayFrom(touch.start);
    const bool pulls = touch.phase != Phase::cancelled && range() > 0 && std::abs(whole.x) >= dragThreshold &&
                       std::abs(whole.x) >= std::abs(whole.y) / 2;
    if (!caught && !pulls) return false;
    motion = Motion::dragged;
    speed = pulled = 0;
    wake();
  }
  const float way = wayFrom(touch.last).x, wanted = gone + way;
  const float beyond = wanted - within(wanted);
  const float outwards = way * beyond > 0 ? std::copysign(std::min(std::abs(beyond), std::abs(way)), way) : 0;
  pulled += way;
  place(wanted - outwards * 2 / 3);  // beyond its end, content follows the finger by a third of the way
  if (touch.phase == Phase::ended || touch.phase == Phase::cancelled) {
    const float last = std::clamp(speed, -fast, fast);
    stop();
    released(last);
  }
  return true;
}

void Scroll::released(float withSpeed) {
  speed = withSpeed;
  motion = Motion::gliding;
}

bool Scroll::turned(float lines) {
  if (!touchable() || motion == Motion::dragged) return false;
  const float before = motion == Motion::led ? target : gone;
  const float wanted = within(before - lines * wheelStep);
  if (wanted == before) return false;
  moveTo(wanted, 0.2f);
  return true;
}

// --- In time

void Scroll::wake() {
  if (!frames.running()) frames = every(everyFrame, [this](float seconds) { return pass(seconds); });
}

bool Scroll::pass(float seconds) {
  if (seconds <= 0 || !isBelow(stage())) return true;  // the screen may have closed while a finger is still down
  const Held<Scroll> alive(this);
  const bool wasMoving = moving();
  if (motion == Motion::dragged) {
    // Touch events and frames aren't synchronous, so the speed is averaged.
    speed += (pulled / seconds - speed) / 2;
    pulled = 0;
  } else if (motion == Motion::gliding) {
    glide(seconds);
  } else if (motion == Motion::led) {
    lead(seconds);
  }
  fadeBar(seconds);
  if (std::exchange(news, false) && handler) {
    const std::function<void()> tell = handler;  // a copy, since the handler may replace itself
    tell();
  }
  if (wasMoving && !moving()) stopped();
  return moving() || barTime > 0 || news;
}

void Scroll::lead(float seconds) {
  const float before = gone;
  target = within(target);  // the content may have become shorter
  passed += seconds;
  const float rest = std::max(0.f, 1 - passed / duration);
  place(target + (from - target) * rest * rest * rest);
  speed = (gone - before) / seconds;
  if (rest == 0) stop();
}

void Scroll::glide(float seconds) {
  const float nearest = within(gone), beyond = gone - nearest;
  if (std::abs(speed) < slow && std::abs(beyond) < 0.5f) {
    place(std::round(nearest));
    return stop();
  }
  if (beyond == 0) {
    const float kept = std::exp(-friction * seconds);
    place(gone + speed * (1 - kept) / friction);
    speed *= kept;
  } else {  // like a spring that doesn't overshoot
    const float kept = std::exp(-pull * seconds), push = speed + pull * beyond;
    place(nearest + (beyond + push * seconds) * kept);
    speed = (speed - pull * push * seconds) * kept;
  }
}

// --- The bar

void Scroll::showBar(bool shown) {
  hasBar = shown;
  barTime = 0;
  changed();
}

void Scroll::fadeBar(float seconds) {
  if (!hasBar || (barTime <= 0 && !moving())) return;
  barTime = moving() ? barStays + barFades : barTime - seconds;
  if (!bar) {
    const Held<Image> image = make<Image>();
    image->wear("scroll");
    bar = image;
  }
  const float view = viewLength(), whole = view + range(), length = std::max(32.f, view * view / whole);
  const float middle = length / 2 + (view - length) * std::clamp(gone / std::max(range(), 1.f), 0.f, 1.f);
  bar->setSize({8, length});
  bar->setRotation(vertical() ? 0 : 90);
  bar->setPosition(vertical() ? Vec2{size().width - 6, view - middle} : Vec2{middle, 6});
  bar->setOpacity(static_cast<int>(255 * barTime / barFades));
  changed();
}

// Shades the edge of the view where the content continues, since it may end exactly between two rows.
static void drawShade(const Scroll& view, bool atStart, Painter& painter) {
  constexpr float depth = 28;
  const bool vertical = view.direction() == Scroll::Direction::vertical;
  const auto [width, height] = view.size();
  const Held<Image> shade = make<Image>();
  shade->wear("shade");
  shade->setSize({vertical ? width : height, depth});
  shade->setRotation((vertical ? 0.f : -90.f) + (atStart ? 180.f : 0.f));
  const float way = atStart == vertical ? (vertical ? height : width) - depth / 2 : depth / 2;
  shade->setPosition(vertical ? Vec2{width / 2, way} : Vec2{way, height / 2});
  shade->drawTree(painter);
}

void Scroll::drawTree(Painter& painter) const {
  ClipNode::drawTree(painter);
  if (range() == 0 || !visible()) return;
  const Painter::Saved before(painter);
  painter.enter(*this);
  for (const bool start : {true, false})
    if (!(start ? atStart() : atEnd())) drawShade(*this, start, painter);
  if (barTime > 0) bar->drawTree(painter);
}

// --- Copies

Held<Node> Scroll::clone() const {
  Held<Scroll> copy = make<Scroll>();
  copyTo(*copy);
  return copy;
}

void Scroll::copyTo(Scroll& copy) const {
  ClipNode::copyTo(copy);
  copy.inner = twin(inner, copy);
  copy.heading = heading;
  copy.hasBar = hasBar;
  copy.gone = gone;
}
