#pragma once
#include <cstddef>

// Returns unused memory to the system. The result is the number of bytes still in use, or 0 if the system can't tell.
std::size_t releaseMemory();
