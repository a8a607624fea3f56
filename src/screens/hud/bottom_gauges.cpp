/*
 * Lets the shown values chase the hero's real ones. Gauges::update compares him with what it saw
 * last: new experience rewrites the text at once and starts a timer that moves the bar, while new
 * life or mana starts another that eases the globe. The timers work on `shown`, which lives
 * outside the object, so a rebuilt HUD goes on from the old picture. The constructor ends with a
 * first update.
 */
#include "screens/hud/bottom_gauges.h"

#include <algorithm>
#include <cstdio>

#include "base/colours.h"
#include "base/looks.h"
#include "base/tables.h"
#include "engine/change.h"
#include "screens/kit/glow.h"
#include "screens/kit/steps.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

// What the gauges show now. If the hero gains several levels, the bar fills once for each of them.
struct Shown {
  int level = 0;  // 0: nothing is shown yet
  std::int64_t experience = 0;
  float life = 0, mana = 0;
};
PerSignIn<Shown> shown;

// At least 1, so that shares can be divided by it; writeExperience also takes a result of 1 as the
// sign of the highest level.
std::int64_t neededAt(int level) {
  const Cell needed = exp_table_index(level, PlayerPool.getHero()->job)["升级所需经验|i64NeedExp"];
  return std::max<std::int64_t>(needed.integer(), 1);
}

}  // namespace

Gauges::Gauges(const Widgets& bar) : bar(bar) {
  replaceStill(bar.widget("life surface"), 45034);
  replaceStill(bar.widget("mana surface"), 45035);
  replaceStill(bar.widget("experience glow"), 45018);
  enliven(bar.widget("globe"), 45032, {.offset = {0, 8}});
  enliven(bar.widget("globe eye"), 45033);
  update();
}

void Gauges::update() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero) return;
  if (hero->dwLevel != level || hero->i64NowExp != experience) {
    level = hero->dwLevel;
    experience = hero->i64NowExp;
    writeExperience();
    fillExperience();
  }
  const std::array globe{hero->nNowHp, hero->dwMaxHP, hero->nNowMp, hero->dwMaxMP};
  // Thirty steps of a fifth leave about 0.1 % of the gap, some 1 point of 1000. The maxima are
  // compared too, since a new one changes the share.
  if (changeTo(globeGoal, globe))
    globeEases = inSteps(oneFrame, [this, left = 30]() mutable {
      easeGlobe();
      return --left > 0;
    });
}

void Gauges::writeExperience() {
  const std::int64_t needed = neededAt(level);
  char share[16] = "(100%)";
  // For example, 1234 of 5000 gives (24.7%).
  if (experience < needed)
    std::snprintf(share, sizeof share, "(%.1f%%)", 100. * static_cast<double>(experience) / static_cast<double>(needed));
  bar.write("experience text", markup(18, COLOR_RICH::PaleGold,
                                      "EXP:" + std::to_string(experience) +
                                          (needed > 1 ? "/" + std::to_string(needed) : "")) +  // none at the highest level
                                   markup(18, COLOR_RICH::Green, share));
}

// Fills the bar in ten steps for each level gained, and in ten more for the rest.
void Gauges::fillExperience() {
  // A first showing or a level that fell isn't played as a gain: the bar jumps there.
  if (shown->level == 0 || shown->level > level) {
    shown->level = level;
    shown->experience = experience;
  }
  // Say the bar shows 400 of 1000 at level 10 and the hero now has 300 at level 12. The first goal
  // is 1000 in steps of 60; level 11 then fills from 0, and level 12 grows by 30 a step up to 300.
  const std::int64_t goal = shown->level < level ? neededAt(shown->level) : experience;
  // If experience fell within a level, the step is 1 and growExperience sets the lower value in
  // its first call. Division drops the remainder, so a gap of 19 takes nineteen steps.
  step = std::max<std::int64_t>((goal - shown->experience) / 10, 1);
  experienceGrows = inSteps(oneFrame, [this] { return growExperience(); });
}

bool Gauges::growExperience() {
  const std::int64_t needed = neededAt(shown->level);
  shown->experience += step;
  const bool rises = shown->level < level;
  // The smaller of the two ends the animation at a full bar when the experience exceeds the need.
  const bool done = !rises && shown->experience >= std::min(experience, needed);
  if (done) shown->experience = experience;
  filled = std::min(static_cast<float>(shown->experience) / static_cast<float>(needed), 1.f);
  bar.widget("experience glow")->setVisible(!done);
  fit();
  // Comes after fit, so that the full bar is seen for one step before the next level starts empty.
  if (rises && shown->experience >= needed) {
    ++shown->level;
    shown->experience = 0;
    step = std::max<std::int64_t>((shown->level < level ? neededAt(shown->level) : experience) / 10, 1);
  }
  return !done;
}

void Gauges::fit() {
  const Rect whole = bar.widget("experience")->reach();
  const NodeRef fill = bar.widget("experience fill");
  fill->setPosition(whole.x, fill->position().y);
  fill->setSize({whole.width * filled, 7});
  bar.widget("experience glow")->setPosition(whole.x + whole.width * filled, whole.height / 2);
}

void Gauges::easeGlobe() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  constexpr float share = 0.2f;
  const auto ease = [](float& value, int goal) { return value += (static_cast<float>(goal) - value) * share; };
  showHalf("life", "life surface", ease(shown->life, hero->nNowHp) / static_cast<float>(std::max(hero->dwMaxHP, 1)));
  showHalf("mana", "mana surface", ease(shown->mana, hero->nNowMp) / static_cast<float>(std::max(hero->dwMaxMP, 1)));
}

// Fills one half of the globe up to `share`. The line of the surface is as wide as the globe is at that height.
void Gauges::showHalf(Tag liquid, Tag surface, float share) {
  const Ref<Image> half = bar.widget<Image>(liquid);
  FUN_Shader_CutY(half, (1 - std::min(share, 1.f)) * 100);
  const float height = half->size().height, level = share * height;
  const NodeRef line = bar.widget(surface);
  line->setVisible(level > 1 && level < height - 1);
  line->setPosition(line->position().x, half->position().y + level);
  // Half full gives the full width; at a share of 0.9 the distance is 0.8 and the width 0.6, as in
  // a circle of radius 1.
  const float fromMiddle = 2 * share - 1;
  line->setScale(std::sqrt(std::max(1 - fromMiddle * fromMiddle, 0.f)), 1);
}
