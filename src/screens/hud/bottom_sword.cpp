// Lets the reward of the demon-sword trial fly into the bag.
#include <algorithm>

#include "engine/action.h"
#include "engine/image.h"
#include "engine/stage.h"
#include "screens/hud.h"
#include "state/demon_sword.h"

namespace {

// The HUD may be closed when the reward comes; then nothing flies.
const Listening won = demonSwordWon.listen([] {
  const NodeRef bar = getMainUI_4MainNode();
  if (!bar) return;
  const NodeRef bag = bar->find("bag");
  Image& sword = bar->addNew<Image>();
  sword.show("res/UIEditor/Ostrel/chixuemojian/damojian.png");
  sword.fitPicture();
  constexpr float length = 96, downwards = 240;
  // Fits the longer side to 96: a picture of 192 by 96 is scaled by 0.5.
  sword.setScale(length / std::max(sword.size().width, sword.size().height));
  sword.setRotation(downwards);
  sword.setPosition(bar->ownPoint(stage().centre()));
  const Vec2 way = bar->ownPoint(bag->screenPoint(bag->centre())) - sword.position();
  // These control points make the sword speed up on a straight line: at half the time it has
  // covered a quarter of the way.
  sword.run(sequence({bezierBy(0.75f, {0, 0}, way * (1 / 3.f), way), call([&sword] { sword.remove(); })}));
});

}  // namespace
