// Saved files that come piece by piece and are too large to be held in memory meanwhile. Names are relative to the
// writable folder.
#pragma once
#include <fstream>
#include <string_view>

std::ofstream writeSaved(std::string_view name);  // anew; creates missing folders
void removeSaved(std::string_view name);
