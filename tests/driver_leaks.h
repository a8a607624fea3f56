// For tests that draw: what the graphics driver leaves behind is no leak of the client. The driver stays loaded until the end, for
// nobody can say whose leak it was once the library is closed.
#pragma once

extern "C" [[gnu::used]] inline int dlclose(void*) noexcept { return 0; }
extern "C" [[gnu::used]] inline const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libLLVM\n"; }
