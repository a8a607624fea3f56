// Returns all attributes that a feature gives a character. Some features depend on the equipment that he wears.
#pragma once
#include "state/growing.h"
#include "state/items.h"

Attributes totalOf(const Growing&, const LevelsOf&, int job, const Items& worn);
