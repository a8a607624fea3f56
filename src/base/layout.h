// Widget trees from the files in res/layouts/. The format is told in res/layouts/README.md.
#pragma once
#include <string_view>

#include "engine/node.h"

// A fresh tree; its root is named after the layout. An unknown layout is reported and gives an empty root.
Held<Node> LoadUI(std::string_view layout);
bool hasLayout(std::string_view layout);
