/*
 * Builds a standing hero from four pictures on one canvas and makes him breathe by small changes
 * of scale and rotation. The constructor adds the layers in the order of Part, and pass finds them
 * again by that index, so the two must stay in step. Nothing moves until play has named an
 * animation, and which name it is makes no difference to the movement.
 */
#include "base/figure.h"

#include <cmath>

#include "engine/image.h"
#include "engine/log.h"

namespace {

constexpr Size canvas{360, 520};  // of every layer; the figure stands at the middle of its lower edge

enum Part { shadow, back, body, weapon };  // from the back to the front

struct Model {
  std::string_view name, drawing;
};
constexpr Model models[] = {
    {"NvZhanShi/nvfashi3", "warrior_female"}, {"NanZhanShi/ZhanShi", "warrior_male"},
    {"NvFaShi/nvfashi2", "mage_female"},      {"NanFaShi/nanfashi2", "mage_male"},
    {"NvDaoShi/nvfashi1", "taoist_female"},   {"NanDaoShi/nanfashi1", "taoist_male"},
};

}  // namespace

Figure::Figure(std::string_view drawing) {
  setSize(canvas);
  const auto layer = [&](const std::string& path, Vec2 turnsAbout) -> Image& {
    Image& image = addNew<Image>();
    image.show(path);
    image.setSize(canvas);
    image.setAnchor(turnsAbout);
    image.setPosition(turnsAbout.x * canvas.width, turnsAbout.y * canvas.height);
    return image;
  };
  const std::string path = "skin/figures/" + std::string(drawing);
  Image& ground = layer("skin/shadow.png", {0.5f, 0.5f});
  ground.setSize({300, 56});
  ground.setPosition(canvas.width / 2, 12);
  layer(path + "_back.png", {0.5f, 0.75f});  // hair and capes hang from the shoulders
  layer(path + "_body.png", {0.5f, 0});
  layer(path + "_weapon.png", {0.5f, 0});
}

void Figure::play(std::string_view animation) { played = animation; }

void Figure::pass(float seconds) {
  // A figure made without a drawing has no layers, so the indexing below would run past the end.
  if (played.empty() || children().size() <= weapon || !onScreen()) return;
  time += seconds;
  // A breath takes four seconds; what hangs follows it late.
  const float breath = std::sin(1.57f * time), late = std::sin(1.57f * time - 0.9f);
  children()[shadow]->setScale(1 + 0.01f * breath);
  children()[back]->setScale(1 + 0.012f * late, 1 + 0.005f * breath);
  children()[back]->setRotation(0.8f * std::sin(0.9f * time));
  // Both are anchored at their lower edge, so the feet stay put while the figure grows by up to
  // 0.6 percent.
  for (const Part part : {body, weapon}) children()[part]->setScale(1, 1 + 0.006f * breath);
}

Held<Figure> Create_BoneAni(std::string_view model) {
  for (const Model& known : models)
    if (known.name == model) return make<Figure>(known.drawing);
  reportProblem("there is no role model \"", model, "\"");
  return make<Figure>();
}
