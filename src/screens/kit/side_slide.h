// Panels that slide in from the left edge of the screen, and leave there again.
#pragma once
#include <functional>

#include "engine/node.h"

void slideInFromLeft(Node& panel);
void slideOutToLeft(Node& panel, std::function<void()> afterwards);
