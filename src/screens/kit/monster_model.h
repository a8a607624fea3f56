// Monsters as screens show them.
#pragma once
#include <string>

#include "base/cell.h"
#include "engine/node.h"

// The boss stands on the middle of the place's lower edge, in place of the one before.
void showBoss(Node& place, int boss, float scale);

inline std::string headIcon(const Cell& name) { return "res/img/HeadIcon/" + name + ".png"; }
