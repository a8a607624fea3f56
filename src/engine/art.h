// What the operator has drawn in place of a piece of the skin. See res/skin/skin.xml.
#pragma once
#include "engine/skin.h"

class Node;

// His picture for the place where the node stands; nothing where he has none.
const Picture* artInPlaceOf(const Piece&, const Node&);
