// The operator's pictures for pieces of the skin. See res/skin/skin.xml.
#pragma once
#include "engine/skin.h"

class Node;

// The operator's picture for this piece in the place where the node stands, or nullptr.
const Piece* artInPlaceOf(const Piece&, const Node&);
