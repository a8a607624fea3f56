// Features for heroes beyond the highest normal level.
#pragma once
#include "engine/ref.h"

NodeRef UI_PeakDragon_Main();  // spends the points that peak levels bring, and puts seals on skills
