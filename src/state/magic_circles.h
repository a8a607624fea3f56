// Magic circles. Each of the five belongs to another feature: mount, wings, fight soul, fashion, meridians. A circle's eye is
// activated first. Each level of the eye strengthens that feature and lets the circle itself rise further.
#pragma once
#include <string>
#include <vector>

#include "state/growing.h"

constexpr int circleTypes = 5;
extern const Growing magicCircles;  // places 1 to 5
extern const Growing circleEyes;    // places 11 to 15, for the same types
constexpr int eyeOf(int type) { return 10 + type; }
constexpr int circleProgress = 20, circleShown = 30;  // further keys: experience by type, and the circle that the hero shows

int circleExperience(int type);         // progress towards the next level
int eyeWanted(int type);                // the eye's level that lets the circle rise further
int eyeBoost(const Levels&, int type);  // the bonus on the attributes of the circle's feature, in ten-thousandths
template <int type>
int byEyeOf(const LevelsOf& levels) {
  return eyeBoost(levels(magicCircles.rules.function), type);
}
int shownCircle();                 // the one beneath the hero's feet; 0: none
std::string circleClip(int type);  // its animation
bool canTendCircle(int type);      // whether the circle or its eye can be raised

// The traits 1 to 5, which a circle gains at certain levels. Each raises one of the circle's attributes.
struct CircleTrait {
  int level = 0;      // the trait's level; 0: still locked
  int from = 0;       // the level of the circle at which it is gained
  double effect = 0;  // percent
};
CircleTrait traitOf(int type, int trait);
CircleTrait nextTraitOf(int type, int trait);  // level 0: there is none

enum class CircleOperation { cultivate = 1, raiseEye, show };
void sendFaZhenOperate(int type, CircleOperation);
