// The mine cave of the spring, and what can be made of its ores.
#pragma once
#include "engine/ref.h"

NodeRef UI_NewYearMining();
NodeRef UI_MiningPanel();  // appraises ores
