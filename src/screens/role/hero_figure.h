// A player as he stands on a panel.
#pragma once
#include "base/roles.h"
#include "engine/node.h"

void standUp(const HeroRecord&, NodeRef stand);  // in place of who stood there
