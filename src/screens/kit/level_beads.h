// Beads that show a progress, one for each level: the levels reached are lit, the next one blinks. If there are more levels than
// beads fit, the beads show the reached share.
#pragma once
#include <functional>

#include "engine/image.h"

// Returns a value for each bead; the first is 0.
using OfBead = std::function<int(int bead)>;
// Shows beads in a row, lit in this colour and with an effect on each (see showGlow). Returns how many are lit.
int showBeadRow(NodeRef row, int count, int reached, Colour = {255, 255, 255, 255}, const OfBead& clip = {});
// Shows beads in a ring. Each may have a number.
void showBeads(NodeRef around, int count, int reached, const OfBead& number = {}, const OfBead& clip = {});
Ref<Image> beadOf(NodeRef place, int bead);  // a bead that is shown there
