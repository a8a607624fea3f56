// What the hero does beyond his highest level.
#pragma once
#include "engine/ref.h"

NodeRef UI_PeakDragon_Main();  // places the points that peak levels bring, and seals on skills
