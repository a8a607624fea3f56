/*
 * Draws the ball that fills with the bead's experience, and answers taps on it. update() sets the
 * words and the colour at once, then starts a run of rise() steps that let the surface glide to
 * the new value. The height reached so far is kept in shown, outside the ball, so a new BeadBall
 * goes on from there.
 */
#include "screens/hud/top_bead.h"

#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/looks.h"
#include "base/screen_stack.h"
#include "screens/gains.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth.h"
#include "screens/kit/steps.h"
#include "screens/kit/word_art.h"
#include "screens/sieges.h"
#include "state/beads.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

PerSignIn<double> shown;  // the experience up to which the ball is filled

bool isOpen() { return PlayerPool.getHero()->dwLevel >= globalValue(Global::experienceBeadLevel); }
bool works() { return isOpen() && BeadsExpInfo->claimsLeft() > 0; }

void open() {
  if (!isOpen()) return PushMsg("功能尚未开启");
  if (BeadsExpInfo->claimsLeft() == 0) return PushMsg("今天的经验灵珠已经完成，请明天再试。");
  if (!siegeForbids()) PushUI(UI_BeadsEXP());
}

}  // namespace

BeadBall::BeadBall(const Widgets& bar) : bar(bar) {
  bar.onTap("bead", open);
  writeDrawn(bar, "bead words", "点击领取", {"jingyanlingzhu/dianjilingqu"});
  fadeInAndOut(bar.widget("bead claim"));
  enliven(bar.widget("bead well"), 45083);
  replaceStill(bar.widget("bead surface"), 45082);
  update();
}

// One step is taken at once and 30 more follow, each leaving four fifths of the gap, so about a
// thousandth remains. From 0 towards 1000, the first steps reach 200, 360 and 488. A new call
// replaces the running steps and aims at the latest value.
void BeadBall::update() {
  const bool full = works() && BeadsExpInfo->isFull();
  bar.write("bead share", works() ? BeadsExpInfo->percent() : "");
  bar.showIf(full, "bead claim");
  bar.widget("bead")->setLook(works() ? Look::plain : Look::grey);
  rise();
  rises = inSteps(oneFrame, [this, left = 30]() mutable {
    rise();
    return --left > 0;
  });
}

// Moves the surface by a fifth of the missing experience.
void BeadBall::rise() {
  // A closed or used-up bead has the goal 0, so the ball drains.
  const double goal = works() ? static_cast<double>(BeadsExpInfo->nowexp) : 0;
  *shown += (goal - *shown) * 0.2;
  // At least 1, to avoid a division by zero.
  const auto capacity = static_cast<double>(std::max<std::int64_t>(BeadsExpInfo->capacity(), 1));
  const auto share = static_cast<float>(std::clamp(*shown / capacity, 0., 1.));
  const Ref<Image> fill = bar.widget<Image>("bead fill");
  FUN_Shader_CutY(fill, 100 * (1 - share));
  // The line of the surface is as wide as the ball is at that height.
  const NodeRef surface = bar.widget("bead surface");
  // Runs from -1 at the bottom to 1 at the top. By Pythagoras, half the width at height h is the
  // root of 1 - h²: a share of 0.9 gives h = 0.8 and a scale of 0.6.
  const float fromMiddle = 2 * share - 1;
  surface->setVisible(share > 0.05f && share < 0.95f);
  surface->setPosition(fill->position().x, fill->position().y + fromMiddle * fill->size().height / 2);
  surface->setScale(std::sqrt(std::max(1 - fromMiddle * fromMiddle, 0.f)), 1);
}
