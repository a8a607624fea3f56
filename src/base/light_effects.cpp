/*
 * Draws effects from additive lights, whose places, scales and opacities are worked out anew from
 * the share of the time that has passed, so a moment can be shown without those before it. The
 * functions add the lights as children first, and their show function then finds them by index:
 * the order of the light() and sparks() calls must match the indexes it uses.
 */
#include "base/light_effects.h"

#include <algorithm>
#include <cmath>

#include "engine/image.h"

namespace {

constexpr Colour gold{255, 206, 120, 255}, paleGold{255, 232, 180, 255};

// An effect whose lights are its children. `show` places them for one moment of the effect, 0 at its beginning and 1 at its end.
class LightEffect : public Moving {
 public:
  using Show = void (*)(Node& effect, float share);
  LightEffect(Size size, float seconds, Show show) : seconds(seconds), show(show) { setSize(size); }
  float length() const override { return seconds; }
  // The lower limit keeps an effect of length 0 from dividing by zero.
  void showAt(float time) override { show(*this, time / std::max(seconds, 0.01f)); }
  Held<Node> clone() const override {
    Held<LightEffect> copy = make<LightEffect>(size(), seconds, show);
    copyTo(*copy);
    return copy;
  }

  // The share is of the effect's own size and may exceed 1, as for the glow of circlingGlow().
  Image& light(std::string_view picture, float share, Colour colour = gold) {
    Image& image = addNew<Image>();
    image.show(picture);
    image.setSize({size().width * share, size().height * share});
    image.setPosition(centre());
    image.setTint(colour);
    image.setAdditive(true);
    return image;
  }
  void sparks(int count, std::string_view picture) {
    const float side = std::clamp(std::min(size().width, size().height) / 4, 8.f, 32.f);
    for (int i = 0; i < count; ++i) light(picture, 1).setSize({side, side});
  }

 private:
  float seconds;
  Show show;
};

// Lets a light grow and fade between two moments, fast at first.
void flare(Node& light, float share, float from, float until) {
  // The rest falls from 1 to 0. Halfway, at 0.5, the light has 0.75 of its full scale and opacity
  // 127. The factor 6 lets it fade in during the first seventh of its time.
  const float rest = 1 - std::clamp((share - from) / (until - from), 0.f, 1.f);
  light.setScale(1 - rest * rest);
  light.setOpacity(static_cast<int>(255 * std::min(rest, 6 * (1 - rest))));
}

}  // namespace

Held<Moving> burst(Size size, float seconds) {
  Held<LightEffect> effect = make<LightEffect>(size, seconds, [](Node& effect, float share) {
    const auto& lights = effect.children();
    flare(*lights[0], share, 0, 0.8f);
    flare(*lights[1], share, 0.05f, 0.9f);
    lights[1]->setRotation(50 * share);
    flare(*lights[2], share, 0, 0.7f);
    flare(*lights[3], share, 0.2f, 1);
    const Vec2 middle = effect.centre();
    for (std::size_t i = 4; i < lights.size(); ++i) {
      const auto number = static_cast<float>(i);
      const float turn = 2.4f * number, reach = 0.6f + 0.4f * std::sin(5 * number);
      // Sparks slow down as they run: at half time they have covered three quarters of their
      // reach, which lies between 0.2 and 1.
      const float way = reach * (1 - (1 - share) * (1 - share));
      lights[i]->setPosition(middle.x * (1 + way * std::cos(turn)), middle.y * (1 + way * std::sin(turn)));
      lights[i]->setScale(1 - share);
    }
  });
  effect->light("skin/glow.png", 1);
  effect->light("skin/effects/rays.png", 1);
  effect->light("skin/effects/ring.png", 0.9f, paleGold);
  effect->light("skin/effects/ring.png", 0.7f);
  effect->sparks(18, "skin/spark.png");
  return effect;
}

Held<Moving> circlingGlow(Size size, float seconds) {
  constexpr int trail = 20;
  Held<LightEffect> effect = make<LightEffect>(size, seconds, [](Node& effect, float share) {
    constexpr float pi = 3.14159265f;
    const auto& lights = effect.children();
    lights[0]->setOpacity(static_cast<int>(90 + 30 * std::cos(2 * pi * share)));
    const Vec2 middle = effect.centre();
    for (std::size_t i = 1; i < lights.size(); ++i) {
      const auto behind = static_cast<float>((i - 1) % trail) / trail;
      // Over one clip a trail turns by pi, to the place where the other one began, so the repeat
      // shows no jump. Light 21 begins the second trail: (21 - 1) / 20 is a whole 1, half a turn
      // ahead.
      const float turn = pi * (share + static_cast<float>((i - 1) / trail)) - 1.7f * behind;
      // The path is something between a circle and a square, since it surrounds round buttons and slots.
      constexpr float squareness = 2.6f;
      const float x = std::sin(turn), y = std::cos(turn);
      // The reach is 0.88 straight up or sideways and about 0.95 on the diagonals.
      const float reach = 0.88f / std::pow(std::pow(std::abs(x), squareness) + std::pow(std::abs(y), squareness), 1 / squareness);
      lights[i]->setPosition(middle.x * (1 + reach * x), middle.y * (1 + reach * y));
      lights[i]->setScale(0.85f - 0.65f * behind);
      lights[i]->setOpacity(static_cast<int>(255 * (1 - behind)));
    }
  });
  effect->light("skin/glow.png", 1.3f);
  constexpr float tooSmall = 60;  // too small for trails to be seen: the glow only pulses
  if (std::max(size.width, size.height) >= tooSmall) effect->sparks(2 * trail, "skin/glow.png");
  return effect;
}
