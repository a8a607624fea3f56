/*
 * Shows the clip of a magic circle if it is drawn, and otherwise builds a substitute from two
 * rings and rays, tinted by type and turning without end. `side` only affects the substitute.
 */
#include "screens/kit/magic_circle.h"

#include "base/effects.h"
#include "engine/action.h"
#include "engine/image.h"
#include "state/magic_circles.h"

Held<Node> magicCircle(int type, float side) {
  if (isDrawn(circleClip(type))) return load_Ani2D(circleClip(type), -1);
  constexpr Colour colours[] = {
      {255, 190, 90, 255}, {150, 200, 255, 255}, {255, 110, 90, 255}, {230, 150, 255, 255}, {120, 240, 170, 255}};
  const Held<Node> circle = make<Node>();
  for (const auto& [picture, share] :
       {std::pair{"skin/effects/ring.png", 1.f}, {"skin/effects/rays.png", 0.9f}, {"skin/effects/ring.png", 0.62f}}) {
    Image& light = circle->addNew<Image>();
    light.show(picture);
    light.setSize({side * share, side * share});
    // Types count from 1, and the table has colours for 1 to 5.
    light.setTint(colours[type - 1]);
    light.setAdditive(true);
    light.run(repeated(rotateBy(12, 360), forEver));
  }
  return circle;
}
