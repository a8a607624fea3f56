// Monsters as screens show them.
#pragma once
#include <string>

#include "base/tables.h"
#include "engine/image.h"

// An animated model, or a picture in its place that breathes; on the middle of the place's lower edge, in place
// of the one before. Without a picture, what stands in for the model's own.
void showModel(Node& place, const std::string& clip, std::string picture = {}, float scale = 1);

// What a boss of the table looks like on the map; it stands in for its model.
std::string bossFigure(const TableRow& boss);

// The boss stands on the middle of the place's lower edge, in place of the one before.
void showBoss(Node& place, int boss, float scale);

// By the number of its model: the operator's animation, or else a drawing, in the middle of the picture. The size is in
// ten-thousandths more or less than usual.
void showMonster(Ref<Image> place, int model, double size = 0);

inline std::string headIcon(const Cell& name) { return "res/img/HeadIcon/" + name + ".png"; }
