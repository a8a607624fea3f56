// Builds widget trees from the files in res/layouts/. res/layouts/README.md describes the format.
#pragma once
#include <string_view>

#include "engine/node.h"

// Builds a new tree, whose root is named after the layout. An unknown layout is reported and gives an empty root.
Held<Node> LoadUI(std::string_view layout);
bool hasLayout(std::string_view layout);
