// A player as he stands on a panel: composed of the operator's animations for what he wears, where they are
// there; else as we have drawn his class.
#pragma once
#include "base/roles.h"
#include "engine/node.h"
#include "state/items.h"

// In place of who stood there. Whoever looks as he did stays as he is. What the hero himself wears of the king's
// equipment needn't be told.
void standUp(const HeroRecord&, const Items& worn, NodeRef stand);
void standInFashion(const HeroRecord&, int look, NodeRef stand);  // in this and nothing else
// The hero himself in all that he has of it and nothing else, also in what he hides.
void standInKingsEquipment(const HeroRecord&, NodeRef stand);
