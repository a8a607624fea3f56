// The arrows "earlier" and "later" at the ends of a list. Each is visible while there is more content on its side.
#pragma once
#include "base/widgets.h"

void showScrollArrows(const Widgets& page, Tag list);
