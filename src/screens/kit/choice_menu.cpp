#include "screens/kit/choice_menu.h"

#include <algorithm>

#include "base/layout.h"
#include "engine/action.h"
#include "engine/clip.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/sight.h"
#include "screens/kit/tip_box.h"

namespace {

// Lets the menu slide out from under its button, and back after a tap beside it.
void slideOut(Node& catcher, Node& panel) {
  const float height = panel.size().height;
  const auto slide = [](float way) { return moveBy(0.6f, {0, way}).ease(Ease::exponentialOut); };
  panel.setPosition(0, height);
  panel.run(slide(-height));
  comesIntoSight(catcher);
  catcher.onTap([&catcher, &panel, slide, height] {
    leavesSight(catcher);
    catcher.setEnabled(false);
    panel.run(sequence({slide(height), call([&catcher] { catcher.remove(); })}));
  });
}

}  // namespace

NodeRef showChoices(NodeRef button, const std::vector<std::string_view>& names, std::function<void(int)> chosen, int current,
                    bool slides) {
  constexpr float margin = 16, gap = 8;
  Node& catcher = onNextTap(screenOf(*button));
  ClipNode& frame = catcher.addNew<ClipNode>();
  frame.setAnchor({0.5f, 1});
  Image& panel = frame.addNew<Image>();
  takeItsTaps(panel, catcher);
  panel.wear("panel");
  panel.setAnchor({0, 0});
  float top = margin;
  for (int i = std::ssize(names) - 1; i >= 0; --i) {
    const Held<Node> choice = LoadUI("选项");
    panel.add(choice);
    choice->setCorner(margin, top);
    top += choice->size().height + gap;
    panel.setSize({choice->size().width + 2 * margin, top - gap + margin});
    choice->find<Label>("choice")->write(names[i]);
    choice->find("current")->setVisible(i == current);
    choice->onTap([&catcher, button, i, chosen] {
      catcher.remove();
      if (button) chosen(i);  // the page with the button may have closed
    });
  }
  const Vec2 below = button->screenPoint({button->size().width / 2, 0});
  frame.setSize(panel.size());
  frame.setPosition(below.x, std::max(below.y, panel.size().height));

  if (slides) slideOut(catcher, panel);

  // Covers the button, so that another tap on it closes the menu instead of opening it again.
  Node& cover = catcher.addNew<Node>();
  cover.setAnchor({0.5f, 0.5f});
  cover.setSize(button->size());
  cover.setPosition(button->screenPoint(button->centre()));
  cover.onTap([&catcher] { catcher.tap(); });
  return catcher;
}
