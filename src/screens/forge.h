// Making equipment stronger.
#pragma once
#include "engine/ref.h"

struct ItemRecord;

// On the position of an item, or on the first treasure that the hero wears. Nothing when he wears none.
NodeRef UI_RefineMain(const ItemRecord* item = nullptr);
