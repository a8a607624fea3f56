// The hero's dragon veins: each that he opens makes him stronger, and makes room for a skill. How many are open
// stands in his record, as dragonprogress.
#pragma once
#include "base/tables.h"

TableRow veinRow(int number);  // of his class, from 1; an empty row past the last
TableRow latestVein();         // that he has opened and the table knows
void openNextVein();
