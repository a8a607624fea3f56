// The hero's dragon veins. Each one that he opens makes him stronger and gives him a place for a skill. `dragonprogress` in his
// record is the number of open veins.
#pragma once
#include "base/tables.h"

TableRow veinRow(int number);  // the row for the hero's class; veins count from 1. Empty after the last vein
TableRow latestVein();         // the last vein that is open and in the table
void openNextVein();
