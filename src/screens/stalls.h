// Stalls, where players sell each other things for ingots.
#pragma once
#include "engine/ref.h"

NodeRef UI_BaitanMain();
