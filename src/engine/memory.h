#pragma once
#include <cstddef>

// Gives back to the system what isn't needed any more, and tells how many bytes are still in use; 0 where that can't be
// known.
std::size_t releaseMemory();
