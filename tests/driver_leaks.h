// For tests that draw: excludes memory that the graphics driver leaks from the search for leaks. The driver's library stays
// loaded until the end, because leaks of a closed library can't be attributed to it.
#pragma once

extern "C" [[gnu::used]] inline int dlclose(void*) noexcept { return 0; }
extern "C" [[gnu::used]] inline const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libLLVM\n"; }
