// The turning magic circle, on its page and at the hero's feet.
#pragma once
#include "engine/node.h"

Held<Node> magicCircle(int type, float side);
