// A monster as it stands: the operator's animation, or else our own drawing.
#pragma once
#include "engine/image.h"

// In the middle of the picture, in place of another one. The size is in ten-thousandths more or less than usual.
void showMonster(Ref<Image> place, int model, double size = 0);
