// Guides the player: a hand points at the widgets to tap, one after the other. The steps are rows of the table yindao.
#include "screens/guide.h"

#include <algorithm>
#include <array>
#include <vector>

#include "base/screen.h"
#include "engine/image.h"
#include "engine/stage.h"
#include "screens/hud.h"
#include "screens/kit/tip_box.h"
#include "state/fighting.h"

namespace {

const Table mydb_yindao_tbl{"yindao"};

std::vector<TableRow> stepsOf(int number) {
  std::vector<TableRow> steps;
  for (const TableRow step : mydb_yindao_tbl)
    if (step["引导编号"] == number) steps.push_back(step);
  return steps;
}

// Finds the first visible widget with this tag. Rows of a list use the same tags, and some rows may hide the widget.
Node* shownBelow(Node& node, int tag) {
  if (!node.visible()) return nullptr;
  if (node.tag == tag) return &node;
  for (const Held<Node>& child : node.children())
    if (Node* found = shownBelow(*child, tag)) return found;
  return nullptr;
}

class Guide : public Page {
 public:
  Guide(int number, bool masked) : Page("引导"), masked(masked), steps(stepsOf(number)) {
    widget("hand")->run(
        repeated(sequence({moveBy(0.4f, {8, -8}).ease(Ease::sineInOut), moveBy(0.4f, {-8, 8}).ease(Ease::sineInOut)}), forEver));
    for (Node*& shade : shades) {
      shade = &root().addNew<Fill>(Colour{8, 5, 4, 150});
      shade->setTouchable(true);
      shade->setPressZoom(0);
    }
    widget("everywhere")->onTouch([this](Node&, const Touch& touch) { touched(touch); });
    every(everyFrame, [this](float seconds) { follow(seconds); });
    follow(0);
  }

 private:
  // Keeps the hand at the widget. If the widget is missing for some seconds, the player has left the screen: the guide closes.
  void follow(float seconds) {
    constexpr float patience = 3;
    constexpr int fights = 33829;
    // The hero fights automatically already, and a tap would stop him.
    if (steps[step]["控件"] == fights && autoFight->on) return goOn();
    SlotBase* screen = findScreen(steps[step]["界面"]);
    const Node* target = screen && *screen ? shownBelow(*screen->root(), steps[step]["控件"]) : nullptr;
    const bool found = target && target->onScreen();
    if (!found && screen && *screen && !std::exchange(sought, true)) bringIntoSight(*screen);
    waited = found ? 0 : waited + seconds;
    if (waited > patience) return close();
    showIf(found, "hand");
    for (Node* shade : shades) shade->setVisible(found && masked);
    if (bubble) bubble->setVisible(found);
    if (found) pointAt(*target);
  }

  // Unfolds the HUD and turns its top bar to the rows with the icon.
  void bringIntoSight(const SlotBase& screen) const {
    if (screen.root()->parent() != &G_HudLayer()) return;
    g_setBloodBallExtend(true);
    turnToIcon(steps[step]["控件"]);
  }

  void pointAt(const Node& target) {
    const Vec2 low = target.screenPoint({0, 0}), high = target.screenPoint({target.size().width, target.size().height});
    place = {low.x, low.y, high.x - low.x, high.y - low.y};
    if (!bubble) {
      bubble = tipBox(markup(22, COLOR_RICH::PaleGold, steps[step]["文字"]), 240);
      bubble->onTouch([this](Node&, const Touch& touch) { touched(touch); });
      bubble->setPressZoom(0);
      root().add(bubble);
    }
    const Rect area = visibleArea(), legible = safeArea();
    const float half = bubble->size().width / 2;
    const bool above = high.y + bubble->size().height + 24 < area.top();
    bubble->setPosition(std::clamp((low.x + high.x) / 2, legible.x + half, legible.right() - half),
                        above ? high.y + 16 : low.y - 88 - bubble->size().height);
    widget("hand place")->setPosition((low.x + high.x) / 2, (low.y + high.y) / 2);
    const Rect around[] = {{area.x, high.y, area.width, area.top() - high.y},
                           {area.x, area.y, area.width, low.y - area.y},
                           {area.x, low.y, low.x - area.x, high.y - low.y},
                           {high.x, low.y, area.right() - high.x, high.y - low.y}};
    for (std::size_t i = 0; i < shades.size(); ++i) {
      shades[i]->setSize({std::max(around[i].width, 0.f), std::max(around[i].height, 0.f)});
      shades[i]->setCorner(around[i].x, around[i].y);
    }
  }

  // With a mask, only a tap on the widget counts. Without one, a tap elsewhere closes the guide.
  void touched(const Touch& touch) {
    if (touch.phase != Phase::ended) return;
    const bool followed = place.contains(touch.point);
    if (!followed && masked) return;
    if (followed) goOn();
    else close();
  }
  void goOn() {
    if (step + 1 == steps.size()) return close();
    ++step;
    sought = false;
    if (bubble) bubble->remove();
    bubble = {};
  }

  std::array<Node*, 4> shades{};
  const bool masked;
  const std::vector<TableRow> steps;
  std::size_t step = 0;
  bool sought = false;  // bringIntoSight() has been tried for this step
  float waited = 0;
  Rect place;
  Held<Node> bubble;
};

constexpr int aboveScreens = 900;
Slot<Guide> guide{[] { return stepsOf(1).empty() ? NodeRef() : guide.open(1, true); }};

}  // namespace

void PlayGuide(int number, bool masked) {
  guide.close();
  if (!stepsOf(number).empty()) PushUI(guide.open(number, masked), aboveScreens);
}
