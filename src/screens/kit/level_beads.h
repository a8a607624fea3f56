// Beads that tell how far something has come, one for each of its levels: those reached shine, the next one beckons. Where more
// are wanted than there is room for, as many as there is tell the share of it that is reached.
#pragma once
#include <functional>

#include "engine/image.h"

// Of each bead, from 0 on.
using OfBead = std::function<int(int bead)>;
// In a row; tells how many shine. What they shine in, and the clip that plays on each (see showGlow).
int showBeadRow(NodeRef row, int count, int reached, Colour = {255, 255, 255, 255}, const OfBead& clip = {});
// In a ring. Each may bear a number.
void showBeads(NodeRef around, int count, int reached, const OfBead& number = {}, const OfBead& clip = {});
Ref<Image> beadOf(NodeRef place, int bead);  // of those shown there
