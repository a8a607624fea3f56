// Magic circles: one for each of five other ways in which the hero grows. A circle's level rises step by step with
// experience; its eye is awakened first, and each level of the eye lets the circle rise further.
#pragma once
#include <string>
#include <vector>

#include "state/growing.h"

constexpr int circleTypes = 5;
extern const Growing magicCircles;  // places 1 to 5
extern const Growing circleEyes;    // the same types, from 11 on
constexpr int eyeOf(int type) { return 10 + type; }
constexpr int circleProgress = 20, circleShown = 30;  // behind them: experience by type, and the one beneath the hero

int circleExperience(int type);  // gathered towards the next level
int eyeWanted(int type);         // the eye's level that lets the circle rise further
int eyeBoost(const Levels&, int type);  // what the eye adds to the attributes of its feature, in ten thousandths
template <int type>
int byEyeOf(const LevelsOf& levels) {
  return eyeBoost(levels(magicCircles.rules.function), type);
}
int shownCircle();               // beneath the hero, 0 none
std::string circleClip(int type);  // its animation
bool canTendCircle(int type);    // cultivate it, or raise its eye

// What circles give beside their attributes, from certain levels on: 1 to 5.
struct CircleTrait {
  int level = 0;        // of the trait; 0: it is still locked
  int from = 0;         // the circle's level that brings it
  double effect = 0;    // percent
};
CircleTrait traitOf(int type, int trait);
CircleTrait nextTraitOf(int type, int trait);  // level 0: there is none

enum class CircleOperation { cultivate = 1, raiseEye, show };
void sendFaZhenOperate(int type, CircleOperation);
