// The mine cave of the spring festival, and its ores.
#pragma once
#include "engine/ref.h"

NodeRef UI_NewYearMining();
NodeRef UI_MiningPanel();  // appraises ores
