// A player as he stands on a panel: composed of the operator's animations for what he wears, where they are
// there; else as we have drawn his class.
#pragma once
#include "base/roles.h"
#include "engine/node.h"
#include "state/items.h"

void standUp(const HeroRecord&, const Items& worn, NodeRef stand);  // in place of who stood there
