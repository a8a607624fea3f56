// Beads that tell how far something has come, one for each of its levels: those reached shine, the next one beckons.
#pragma once
#include <functional>

#include "engine/image.h"

// Of each bead, from 0 on.
using OfBead = std::function<int(int bead)>;
// In a row; what they shine in, and the clip that plays on each (see showGlow).
void showBeadRow(NodeRef row, int count, int reached, Colour = {255, 255, 255, 255}, const OfBead& clip = {});
// In a ring. Each may bear a number.
void showBeads(NodeRef around, int count, int reached, const OfBead& number = {}, const OfBead& clip = {});
Ref<Image> beadOf(NodeRef place, int bead);  // of those shown there
