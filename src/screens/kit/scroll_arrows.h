// The arrows "earlier" and "later" at the ends of a list: each is seen while there is more on its side.
#pragma once
#include "base/widgets.h"

void showScrollArrows(const Widgets& page, Tag list);
