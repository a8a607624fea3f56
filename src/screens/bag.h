// The bag.
#pragma once
#include "engine/ref.h"

NodeRef UI_BagAll(int tab = 1);
