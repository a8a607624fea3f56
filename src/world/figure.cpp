/*
 * Builds a hero's picture from tinted layers stacked on one canvas and makes them sway as if he
 * breathed. The constructor creates the layers from back to front and keeps pointers to them;
 * those that the finery doesn't call for stay null. Once play has been given a name, pass advances
 * the clock and derives the layers' scales and positions from it. Figures can also be made from a
 * role model's name.
 */
#include "world/figure.h"

#include <cmath>
#include <set>

#include "engine/image.h"
#include "engine/log.h"
#include "engine/painter.h"
#include "engine/picture.h"

namespace {

constexpr Size canvas{360, 520};  // the size of each layer; the feet are at the middle of its lower edge

// The unsigned remainder keeps negative looks within the table too. Look 8 gives entry 2, the pale
// blue; look 6 wraps to plain white.
Colour colourOf(int look) {
  constexpr Colour colours[] = {{255, 255, 255, 255}, {255, 214, 130, 255}, {150, 205, 255, 255},
                                {255, 160, 150, 255}, {205, 165, 255, 255}, {150, 240, 190, 255}};
  return colours[static_cast<unsigned>(look) % std::size(colours)];
}

struct Model {
  std::string_view name, drawing;
};
constexpr Model models[] = {
    {"NvZhanShi/nvfashi3", "warrior_female"}, {"NanZhanShi/ZhanShi", "warrior_male"}, {"NvFaShi/nvfashi2", "mage_female"},
    {"NanFaShi/nanfashi2", "mage_male"},      {"NvDaoShi/nvfashi1", "taoist_female"}, {"NanDaoShi/nanfashi1", "taoist_male"},
};

}  // namespace

Figure::Figure(std::string_view drawing, const Finery& finery) {
  setSize(canvas);
  // `turnsAbout` is the point of the canvas about which the layer turns.
  const auto add = [&](const std::string& picture, Vec2 turnsAbout, int look = 0) {
    Image& image = addNew<Image>();
    image.show("skin/" + picture + ".png");
    image.setSize(canvas);
    image.setAnchor(turnsAbout);
    // The position matches the anchor, so the layer covers the canvas exactly: the shoulders lie
    // at 180, 390.
    image.setPosition(turnsAbout.x * canvas.width, turnsAbout.y * canvas.height);
    if (look) image.setTint(colourOf(look));
    return &image;
  };
  constexpr Vec2 feet{0.5f, 0}, shoulders{0.5f, 0.75f};
  const std::string own = "figures/" + std::string(drawing);
  layers.shadow = add("shadow", {0.5f, 0.5f});
  layers.shadow->setSize({300, 56});
  layers.shadow->setPosition(canvas.width / 2, 12);
  if (finery.wings) {
    layers.wings = add("figures/wings", {0.5f, 0.64f}, finery.wings);
    layers.wings->setSize({630, 300});
    layers.wings->setPosition(172, 0.72f * canvas.height);
  }
  layers.back = add(own + "_back", shoulders, finery.wholeBody);  // hair and capes hang from the shoulders
  layers.body = add(own + "_body", feet, finery.wholeBody);
  if (finery.fashion) layers.fashion = add("figures/sash", shoulders, finery.fashion);
  // A weapon's look only tints the class's own weapon; without one it takes the tint of the
  // transformation.
  if (finery.armed) layers.weapon = add(own + "_weapon", feet, finery.weapon ? finery.weapon : finery.wholeBody);
  if (layers.weapon && finery.golden) layers.weapon->setLook(Look::gold);
  if (layers.weapon) layers.hand = add(own + "_hand", feet, finery.wholeBody);  // holds it
  if (finery.dragonSoul) {
    layers.dragon = add("figures/dragon_soul", feet);
    layers.dragon->setSize({420, 520});
  }
}

void Figure::play(std::string_view animation) { played = animation; }

void Figure::pass(float seconds) {
  // A figure made without a drawing has no layers. The body stands for the shadow and the back
  // too, since the constructor creates all three together.
  if (played.empty() || !layers.body || !onScreen()) return;
  time += seconds;
  // A breath takes four seconds. Hair and capes follow it with a delay.
  const float breath = std::sin(1.57f * time), late = std::sin(1.57f * time - 0.9f);
  layers.shadow->setScale(1 + 0.01f * breath);
  layers.back->setScale(1 + 0.012f * late, 1 + 0.005f * breath);
  layers.back->setRotation(0.8f * std::sin(0.9f * time));
  // These share the anchor at the feet and must share the scale, or the hand would slip off the
  // weapon.
  for (Image* const part : {layers.body, layers.weapon, layers.hand})
    if (part) part->setScale(1, 1 + 0.006f * breath);
  if (layers.wings) layers.wings->setScale(1 + 0.03f * late, 1 - 0.015f * late);
  if (layers.fashion) layers.fashion->setScale(1 + 0.015f * late, 1 + 0.005f * breath);
  if (layers.dragon) {
    layers.dragon->setPosition(canvas.width / 2, 6 * late);
    // From 185 to 255, the full opacity.
    layers.dragon->setOpacity(static_cast<int>(220 + 35 * breath));
  }
}

// Otherwise the smallest layer would appear first: a cloak without a body.
void Figure::drawTree(Painter& painter) const {
  painter.together([&] { Animated::drawTree(painter); });
}

std::string figurePicture(const Cell& named, std::string_view otherwise) {
  const auto pathOf = [](std::string_view name) {
    return name.find('/') == name.npos ? "skin/figures/" + std::string(name) + ".png" : std::string(name);
  };
  const std::string path = pathOf(named ? named.text() : otherwise);
  // An empty cell yields the fallback unchecked. A missing picture is reported once for each path,
  // not at each call.
  if (!named || findPicture(path)) return path;
  static std::set<std::string> missed;
  if (missed.insert(path).second) reportProblem("there is no picture ", path);
  return pathOf(otherwise);
}

Held<Figure> Create_BoneAni(std::string_view model) {
  for (const Model& known : models)
    if (known.name == model) return make<Figure>(known.drawing);
  // The caller still gets a figure, though one that draws nothing.
  reportProblem("there is no role model \"", model, "\"");
  return make<Figure>();
}
