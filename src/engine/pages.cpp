#include "engine/pages.h"

#include <algorithm>

Pages::Pages() { setDirection(Direction::horizontal); }

void Pages::turnTo(int page, float seconds) { toRow(page, seconds); }

void Pages::onTurn(std::function<void(int)> tell) { handler = std::move(tell); }

void Pages::released(float speed) {
  const float flick = std::abs(speed) < 250 ? 0 : std::copysign(0.5f, speed);  // a fast flick turns the page, however short it is
  const float middle = way() + viewLength() * (0.5f + flick);
  turnTo(std::min(rowAt(middle), count() - 1));
}

void Pages::stopped() {
  if (!handler) return;
  const std::function<void(int)> tell = handler;  // a copy, since the handler may replace itself
  tell(page());
}

bool Pages::dragged(const Touch& touch) {
  constexpr float slip = 20;
  const Vec2 way = touch.point - touch.start;
  isSwipe = (isSwipe && moving()) || std::abs(vertical() ? way.y : way.x) > slip;
  return isSwipe && List::dragged(touch);
}

bool Pages::turned(float lines) {
  if (!touchable()) return false;
  const int next = page() + (lines < 0 ? 1 : -1);
  if (next < 0 || next >= count()) return false;
  if (!moving()) turnTo(next);
  return true;
}

// Vertical pages look like a list, and show like one that there is more. Horizontal pages have dots or arrows for that.
void Pages::drawTree(Painter& painter) const {
  if (vertical()) List::drawTree(painter);
  else ClipNode::drawTree(painter);
}

Held<Node> Pages::clone() const {
  Held<Pages> copy = make<Pages>();
  copyTo(*copy);
  return copy;
}
