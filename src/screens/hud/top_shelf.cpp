/*
 * Hangs the icons from a corner node at the right end of a horizontal scroll area, so that further
 * columns extend to the left. The constructor neither places the arrow nor sizes the content, so
 * fit() has to follow it. park(), leave() and come() move the scroll area alone; the arrow merely
 * appears and vanishes with it.
 */
#include "screens/hud/top_shelf.h"

#include <algorithm>
#include <cmath>

#include "engine/action.h"
#include "engine/stage.h"

namespace {

// Draws no shade at the edges: the arrow already shows that there are more icons.
struct IconRows : Scroll {
  void drawTree(Painter& painter) const override { ClipNode::drawTree(painter); }
};

}  // namespace

Shelf::Shelf(const Node& frame, Tag arrow)
    : scroll(frame.parent()->addNew<IconRows>()),
      corner(scroll.content().addNew<Node>()),
      more(frame.parent()->addNew<Image>()),
      dot(more.addNew<Image>()),
      usual(frame.size()),
      home(frame.position() + Vec2{usual.width, 0}),
      parked(home + Vec2{0, 220}) {
  scroll.setDirection(Scroll::Direction::horizontal);
  scroll.setPassing(true);
  scroll.showBar(false);
  scroll.setAnchor({1, 0});
  scroll.setSize(usual);
  scroll.setPosition(home);
  more.tag = arrow;
  more.setSize({48, 52});
  dot.wear("dot");
  dot.setSize({20, 20});
  dot.setPosition(more.size().width - 10, more.size().height - 10);
  dot.setVisible(false);
  more.onTap([this] {
    constexpr float time = 0.3f;
    // The start is the left end, so from there the arrow leads back. Elsewhere a tap moves on by
    // the view less one column, which keeps one known column in sight.
    if (scroll.atStart()) return scroll.toEnd(time);
    scroll.setOffset(scroll.offset() + scroll.size().width - iconPitch, time);
  });
  scroll.onScroll([this] { point(); });
  point();
}

void Shelf::point() { more.wear(scroll.atStart() ? "hud.fold.back" : "hud.fold.out"); }

// Row 1, column 2 gives {-45 - 180, 130 - 85} = {-225, 45}, measured from the corner.
Vec2 Shelf::place(int row, int column) {
  constexpr Vec2 first{-45, 130};
  constexpr float rowHeight = 85;
  return first - Vec2{iconPitch * static_cast<float>(column), rowHeight * static_cast<float>(row)};
}

void Shelf::fit(int columns) {
  const float added = -2 * safeArea().x;  // the hero's portrait and the rows follow opposite edges of the window
  more.setPosition(home.x - usual.width - added - 14, home.y + usual.height / 2);
  // Only whole columns are added: with 200 to spare, the view grows by 180.
  const float view = usual.width + iconPitch * std::floor(added / iconPitch);
  const float width = std::max(view, iconPitch * static_cast<float>(columns));
  // Opacity and touch hide an unneeded arrow, since setVisible() shows it again whenever the shelf
  // comes.
  more.setOpacity(width > view ? 255 : 0);
  more.setTouchable(width > view);
  // Without a change, the player's scroll position stays; toEnd() would throw him back to the
  // right.
  if (view == scroll.size().width && width == scroll.content().size().width) return;
  scroll.setSize({view, usual.height});
  scroll.setContentSize({width, usual.height});
  corner.setPosition(width, 0);
  scroll.toEnd();
}

bool Shelf::isInView(const Node& icon) const {
  const float x = scroll.ownPoint(icon.screenPoint(icon.centre())).x;
  return x > 0 && x < scroll.size().width;
}
void Shelf::tell(bool waits) { dot.setVisible(waits); }

void Shelf::park() {
  scroll.setPosition(parked);
  setVisible(false);
}
void Shelf::leave() {
  slide({moveTo(0.2f, parked), call([this] { setVisible(false); })});
}
void Shelf::come() {
  slide({wait(0.3f), call([this] { setVisible(true); }), moveTo(0.2f, home)});
}

void Shelf::setVisible(bool visible) {
  scroll.setVisible(visible);
  more.setVisible(visible);
}
void Shelf::slide(std::vector<Action> steps) {
  constexpr int sliding = 1;
  // A leave() cut short must not hide the shelf that come() is bringing back.
  scroll.stopAction(sliding);
  scroll.run(sequence(std::move(steps)).tagged(sliding));
}
