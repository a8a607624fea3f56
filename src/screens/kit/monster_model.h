// Shows monsters on screens.
#pragma once
#include <string>

#include "base/tables.h"
#include "engine/image.h"

// Shows an animated model, in the middle of the place's lower edge. It replaces the one before. If the operator's animation is
// missing, `picture` is shown and breathes; if that is empty, the model's stand-in. Pictures are mostly larger than the figures in
// animations: `share` is how much of `scale` suits them.
void showModel(Node& place, const std::string& clip, std::string picture = {}, float scale = 1, float share = 1,
               bool breathes = true);

// The picture on the map of a boss, which replaces a missing model on pages.
std::string bossFigure(const TableRow& boss);
std::string npcFigure(int npc);  // of an NPC

// Shows a boss in the middle of the place's lower edge. It replaces the one before. A fallen boss is a still picture.
void showBoss(Node& place, int boss, float scale, float share = 1, bool fallen = false);

// Shows a monster in a picture, by the number of its model: the operator's animation, on the lower edge, or our own drawing. `size`
// is the difference to the usual size, in ten-thousandths.
void showMonster(Ref<Image> place, int model, double size = 0);

inline std::string headIcon(const Cell& name) { return "res/img/HeadIcon/" + name + ".png"; }
