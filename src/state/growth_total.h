// What a feature gives a character, with all that it hangs on: also what he wears.
#pragma once
#include "state/growing.h"
#include "state/items.h"

Attributes totalOf(const Growing&, const LevelsOf&, int job, const Items& worn);
