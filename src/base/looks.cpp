/*
 * Gives widgets their looks either through a setting of the node or through an added child that
 * animates itself. Such children are found again by their class: a new cool-down replaces the one
 * before, while a blink that is already running stays as it is. FUN_Shader_Close() resets the
 * setting and removes a cool-down or a flash, but not a blink.
 */
#include "base/looks.h"

#include <algorithm>
#include <cmath>

#include "engine/animated.h"
#include "engine/painter.h"
#include "engine/timer.h"

namespace {

// Looks at direct children only and returns the first match.
template <class T>
T* childOfKind(Node& widget) {
  for (const Held<Node>& child : widget.children())
    if (T* found = dynamic_cast<T*>(child.get())) return found;
  return nullptr;
}

class CoolDown : public Animated {
 public:
  CoolDown(Size size, float remaining, float total, std::function<bool(float)> onTime)
      : end(runTime() + remaining), total(total), onTime(std::move(onTime)) {
    setAnchor({0, 0});
    setSize(size);
  }

  void pass(float) override {
    changed();
    const float left = remaining();
    const bool goesOn = !onTime || onTime(left);
    if (!goesOn || left <= 0) remove();
  }

  // The shadow has the shape of the picture below it, since icons may be round or square.
  void draw(Painter& painter) const override {
    const Painter::Saved before(painter);
    if (const auto* picture = dynamic_cast<const Image*>(parent())) painter.mask([&] { picture->draw(painter); });
    const float share = std::clamp(remaining() / total, 0.f, 1.f);
    // With 3 of 12 seconds left the share is 0.25, so the sector from 0.75 to 1 is dark.
    painter.sector({0, 0, size().width, size().height}, 1 - share, 1, {0, 0, 0, 170});
  }

 private:
  float remaining() const { return static_cast<float>(end - runTime()); }
  double end;
  float total;
  std::function<bool(float)> onTime;
};

// A blinking light on a widget, in the shape of the widget's picture or of another one.
class Highlight : public Animated {
 public:
  Highlight(const Node& widget, std::string_view picture) {
    Held<Node> light;
    if (picture.empty()) {
      // The copy becomes a bare light: without children it doesn't light up captions, and scale
      // and rotation are reset because it hangs inside the widget, which has its own.
      light = widget.clone();
      light->tag = -1;
      light->name.clear();
      light->removeChildren();
      light->setTouchable(false);
      light->setVisible(true);  // the widget may still be hidden
      light->setScale(1);
      light->setRotation(0);
    } else {
      Held<Image> image = make<Image>();
      image->show(picture);
      image->fitPicture();
      light = image;
    }
    light->setAnchor({0.5f, 0.5f});
    light->setPosition(0, 0);
    // A picture given by the caller is drawn normally; only a copy of the widget's own adds its
    // light.
    light->setAdditive(picture.empty());
    add(light);
    setPosition(widget.centre());
  }
};

class Blink : public Highlight {
 public:
  using Highlight::Highlight;
  // Swings between 45 and 255. It follows the common clock, so blinks on several widgets pulse
  // together.
  void pass(float) override { setOpacity(static_cast<int>(150 - 105 * std::cos(5 * runTime()))); }
};

class FadingShine : public Highlight {
 public:
  using Highlight::Highlight;
  void pass(float seconds) override {
    // Falls from 255 to 0 in 0.6 seconds.
    setOpacity(static_cast<int>(255 - 425 * (time += seconds)));
    if (opacity() == 0) remove();
  }

 private:
  float time = 0;
};

}  // namespace

void FUN_Shader_Close(NodeRef node) {
  node->setLook(Look::plain);
  if (Node* sweep = childOfKind<CoolDown>(*node)) sweep->remove();
  if (Node* shine = childOfKind<FadingShine>(*node)) shine->remove();
}

void FUN_Shader_ShineAtten(NodeRef node) {
  FUN_Shader_Close(node);
  node->addNew<FadingShine>(*node, std::string_view());
}

void FUN_Shader_CutY(Ref<Image> picture, float percent) {
  const auto& [width, height] = picture->size();
  // At 25 percent the lower three quarters stay.
  picture->showPart({0, 0, width, height * (1 - std::clamp(percent, 0.f, 100.f) / 100)});
}

void FUN_Shader_CD(NodeRef widget, float remaining, float total, std::function<bool(float)> onTime) {
  if (Node* before = childOfKind<CoolDown>(*widget)) before->remove();
  // The lower limit for the total keeps draw() from dividing by zero.
  widget->addNew<CoolDown>(widget->size(), remaining, std::max(total, 0.01f), std::move(onTime));
}

void g_CommonBlink(NodeRef widget, bool on, std::string_view picture) {
  Node* const before = childOfKind<Blink>(*widget);
  if (on && !before) widget->addNew<Blink>(*widget, picture);
  if (!on && before) before->remove();
}
