#pragma once
#include "engine/node.h"

// An icon of the HUD: a picture of res/skin/icon on its disc, the name below, and a red dot that is hidden.
Held<Node> hudIcon(int tag, const char* picture, std::string_view name, int dot = 0);
void nameHudIcon(Node& icon, std::string_view name);
