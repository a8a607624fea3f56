// What makes the hero stronger by nothing but its levels: spirits, the heart method and so on. They differ in
// their table's rows alone.
#pragma once
#include <span>

#include "state/growing.h"

struct Power {
  Growing growing;
  const char *name, *icon;  // a piece of the skin
  const char* redDot;       // how the HUD asks for its dot
};
std::span<const Power> powers();
// Three have no function that opens them: the hero has them from the start, and the numbers only tell them apart.
enum : int { lightWings = 60, heartMethod = -120, sevenSouls = -122, soulCircle = -123 };
constexpr int shownWings = 1;  // behind the level of the wings: that of the pair which the hero shows, 0 none
const Power& powerOf(int function);
void raisePower(int function);
