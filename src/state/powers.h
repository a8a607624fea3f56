// Features that consist of a single level and nothing else: spirits, the heart method and so on. Only their table rows differ.
#pragma once
#include <span>

#include "state/growing.h"

struct Power {
  Growing growing;
  const char *name, *icon;  // `icon` is a picture of the skin
  const char* redDot;       // the name by which the HUD asks for its dot
};
std::span<const Power> powers();
constexpr int shownWings = 1;  // a key in the levels of the wings: the level whose look the hero shows; 0: none
const Power& powerOf(FunctionId function);
void raisePower(FunctionId function);
