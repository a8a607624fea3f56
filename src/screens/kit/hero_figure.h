// Shows a player's figure on a panel: with the operator's animations for what he wears, or, if they are missing, our own picture
// of his class.
#pragma once
#include "engine/node.h"
#include "state/items.h"
#include "world/roles.h"

// Replaces the figure on the stand, unless the new one looks the same. For the player's own hero, `worn` needn't contain the
// king's equipment.
void standUp(const HeroRecord&, const Items& worn, NodeRef stand);
void standInFashion(const HeroRecord&, int look, NodeRef stand);  // shows him in this fashion and nothing else
// Shows the player's own hero in all of his king's equipment and nothing else, even if he hides it.
void standInKingsEquipment(const HeroRecord&, NodeRef stand);
