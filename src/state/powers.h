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
// Numbers for powerOf(). The hero has the features below 0 from the start: no function opens them, and the numbers only tell them
// apart.
enum : int { lightWings = 60, heartMethod = -120, sevenSouls = -122, soulCircle = -123 };
constexpr int shownWings = 1;  // a key in the levels of the wings: the level whose look the hero shows; 0: none
const Power& powerOf(int function);
void raisePower(int function);
