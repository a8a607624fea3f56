/*
 * Builds a framed text with an arrow and puts it next to a widget. tipBox() measures the text and
 * makes the box with its arrow pointing down; place() then works in the coordinates of the node
 * that holds the box, and turns the arrow if the box has to go below. The placing code finds the
 * arrow as the box's last child, so tipBox() must add it last.
 */
#include "screens/kit/tip_box.h"

#include <algorithm>

#include "engine/image.h"
#include "engine/label.h"
#include "engine/sight.h"
#include "engine/stage.h"

namespace {

constexpr float margin = 16, arrowHeight = 16;
constexpr float border = 3;        // width of the frame's border, which the arrow covers
constexpr float titleHeight = 64;  // of a page; its close button is there, too
constexpr float edge = 8;          // margin to the edges of the screen
constexpr int aboveScreen = 777;

// Puts a box that has been added to `layer` above or below the widget that it explains.
void place(Node& box, const Node& about, const Node& layer) {
  const Vec2 top = layer.ownPoint(about.screenPoint({about.size().width / 2, about.size().height}));
  const Vec2 bottom = layer.ownPoint(about.screenPoint({about.size().width / 2, 0}));
  const float space = arrowHeight - border;
  const Size size = box.size();
  const Rect area = safeArea();
  const float x = std::clamp(top.x, area.x + size.width / 2 + edge, area.right() - size.width / 2 - edge);
  // With the safe area's top at 640 the limit is 576: a box 100 high over a widget whose top is at
  // 400 ends at 400 + 13 + 100 = 513 and goes above.
  const bool above = top.y + space + size.height < area.top() - titleHeight;
  const float y = above ? top.y + space : bottom.y - space - size.height;
  // A box that is too high for both sides covers the widget. Its first lines are always on the screen.
  const float seen = std::min(std::max(y, area.y + edge), area.top() - edge - size.height);
  box.setPosition(x, seen);
  Node& arrow = *box.children().back();
  arrow.setVisible(seen == y);
  // If the clamp moved the box 30 to the right, the arrow goes 30 to the left of its middle and
  // still points at the widget.
  arrow.setPosition(top.x - x + size.width / 2, above ? border : size.height - border);
  if (!above) arrow.setRotation(180);
}

}  // namespace

// Climbs until the node's grandparent is the stage. In a tree that isn't on the stage, it ends at
// the tree's root.
Node& screenOf(Node& widget) {
  Node* node = &widget;
  while (node->parent() && node->parent()->parent() != &stage()) node = node->parent();
  return *node;
}

Held<Node> tipBox(std::string_view markup, float textWidth, std::string_view title) {
  const Held<Image> box = make<Image>();
  box->wear("tip");
  Label& text = box->addNew<Label>();
  text.setStyle(textLook("body"));
  text.setSize({textWidth, 0});
  text.write(markup);
  const Size size{std::ceil(text.textSize().width), std::ceil(text.textSize().height)};
  box->setSize({size.width + 2 * margin, size.height + 2 * margin});
  text.setPosition(margin, size.height + margin);
  if (!title.empty()) {
    Label& heading = box->addNew<Label>();
    heading.setAlign(Align::centre);
    heading.setSize({size.width, 0});
    heading.write(title);
    const float height = std::ceil(heading.textSize().height);
    // The heading adds its height at the top, so the text keeps its place: with text 40 high and a
    // heading 24 high, they start at 56 and 80 in a box of 96.
    heading.setPosition(margin, size.height + height + margin);
    box->setSize({box->size().width, box->size().height + height});
  }
  Image& arrow = box->addNew<Image>();
  arrow.wear("tip.arrow");
  arrow.fitPicture();
  arrow.setAnchor({0.5f, 1});
  arrow.setPosition(box->size().width / 2, border);
  // The arrow hangs from y 3 and counts as 16 high, so it ends 13 below the box. Raising the box
  // by 13 brings the tip to (0, 0).
  box->setAnchor({0.5f, 0});
  box->setPosition(0, arrowHeight - border);
  return box;
}

NodeRef showTip(NodeRef about, std::string_view markup, float textWidth, std::string_view title) {
  if (!about) return {};
  const Held<Node> box = tipBox(markup, textWidth, title);
  Node& layer = onNextTap(screenOf(*about));
  layer.add(box);
  takeItsTaps(*box, layer);
  place(*box, *about, layer);
  return layer;
}

NodeRef showLastingTip(NodeRef about, std::string_view markup, float textWidth) {
  if (!about) return {};
  const Held<Node> box = tipBox(markup, textWidth);
  Node& screen = screenOf(*about);
  screen.add(box, aboveScreen);
  place(*box, *about, screen);
  box->setTouchable(true);  // keeps taps from what it covers
  return *box;
}

// showTip() has already placed the box above or below, and that place stays if the left side has
// no room.
NodeRef showTipBeside(NodeRef about, std::string_view markup, float textWidth) {
  const NodeRef layer = showTip(about, markup, textWidth);
  if (!layer) return layer;
  Node& box = *layer->children().back();
  const Size size = box.size();
  const Vec2 side = layer->ownPoint(about->screenPoint({0, about->size().height / 2}));
  const Rect area = safeArea();
  const float right = side.x - (arrowHeight - border), lowest = area.y + edge, highest = area.top() - edge - size.height;
  if (right - size.width < area.x + edge) return layer;
  const float y = std::min(std::max(side.y - size.height / 2, lowest), highest);  // the first lines are always on the screen
  box.setPosition(right - size.width / 2, y);
  Node& arrow = *box.children().back();
  arrow.setVisible(true);
  arrow.setPosition(size.width - border, side.y - y);
  arrow.setRotation(-90);
  return layer;
}

// Passes the tap on to the layer, so a tap on the picture closes the layer too. The layer must
// live as long as the picture can be tapped.
void takeItsTaps(Node& picture, Node& layer) {
  picture.onTap([&layer] { layer.tap(); });
  picture.setPressZoom(0);
}

Node& onNextTap(Node& screen, std::function<void()> tapped) {
  Node& layer = screen.add(make<Node>(), aboveScreen);
  layer.coverScreen();
  layer.onTap([&layer, tapped = std::move(tapped)] {
    leavesSight(layer);
    layer.remove();
    if (tapped) tapped();
  });
  return layer;
}
