// Where the hero makes himself stronger.
#pragma once
#include "engine/ref.h"

NodeRef UI_GovernmentGetRich(int row);  // he has risen to this row of the table of ranks
